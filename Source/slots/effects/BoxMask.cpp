#include "slots/effects/BoxMask.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT(BoxMask, Component)

std::vector<Rect> MasksOver(const SceneObject& object) {
    std::vector<Rect> masks;
    const Canvas* canvas = object.GetAbove<Canvas>();
    const std::optional<Matrix> fromWorld = object.ToWorld().Inverse();
    if (!canvas || !fromWorld) return masks;
    for (const BoxMask* mask : canvas->Owner().GetAllBelow<BoxMask>(Among::Active)) {
        const Matrix toObject = *fromWorld * mask->Owner().ToWorld();
        const Rect& area = mask->Owner().Area;
        const Vec4 low = toObject.Place(area.min), high = toObject.Place(area.min + area.size);
        masks.push_back({{low.x, low.y}, {high.x - low.x, high.y - low.y}});
    }
    return masks;
}

// Clips a polygon at a vertical or horizontal line. Keeps the part whose coordinate is above `at` if `side` is 1, or
// below `at` if `side` is -1.
static Polygon Cut(const Polygon& polygon, float Vec2::*axis, float at, float side) {
    Polygon kept;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
        const float toA = (a.*axis - at) * side, toB = (b.*axis - at) * side;
        if (toA >= 0) kept.push_back(a);
        if ((toA > 0 && toB < 0) || (toA < 0 && toB > 0)) kept.push_back(Lerp(a, b, toA / (toA - toB)));
    }
    return kept.size() < 3 ? Polygon() : kept;
}

std::vector<Polygon> OutsideOf(const std::vector<Rect>& masks, const Polygon& polygon) {
    std::vector<Polygon> pieces{polygon};
    for (const Rect& mask : masks) {
        const Vec2 low = mask.min, high = mask.min + mask.size;
        std::vector<Polygon> outside;
        for (Polygon rest : pieces)
            for (const auto& [axis, at, side] : {std::tuple(&Vec2::x, low.x, -1.0f),
                                                 {&Vec2::x, high.x, 1.0f},
                                                 {&Vec2::y, low.y, -1.0f},
                                                 {&Vec2::y, high.y, 1.0f}}) {
                if (Polygon beyond = Cut(rest, axis, at, side); !beyond.empty()) outside.push_back(std::move(beyond));
                rest = Cut(rest, axis, at, -side);
            }
        pieces = std::move(outside);
    }
    return pieces;
}

} // namespace ZodaDerira2
