#include "slots/scene/Bounds.h"

namespace ZodaDerira2 {

// Returns an empty rectangle at `place` if there are no graphics.
static Rect Enclose(const std::vector<Graphic*>& graphics, Vec3 place) {
    Vec2 low{place.x, place.y}, high = low;
    bool isEmpty = true;
    for (const Graphic* graphic : graphics) {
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

Rect BoundsOf(const SceneObject& object) {
    return Enclose(object.GetAllBelow<Graphic>(Among::Active), object.WorldPosition());
}
Rect BoundsOf(Graphic& graphic) { return Enclose({&graphic}, {}); }

} // namespace ZodaDerira2
