#include "slots/scene/Bounds.h"

#include "engine/ui/Canvas.h"

namespace ZodaDerira2 {

Rect BoundsOf(const SceneObject& object) {
    const Vec3 place = object.WorldPosition();
    Vec2 low{place.x, place.y}, high = low;
    bool isEmpty = true;
    for (const Graphic* graphic : object.GetAllBelow<Graphic>(Among::Active)) {
        const Rect& area = graphic->Owner().Area;
        const Matrix toWorld = graphic->Owner().ToWorld();
        for (const Vec2 corner : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
            const Vec4 at = toWorld.Place(area.min + area.size * corner);
            if (std::exchange(isEmpty, false)) low = high = {at.x, at.y};
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    return {low, high - low};
}

} // namespace ZodaDerira2
