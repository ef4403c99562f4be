#include "features/tutorial/ScreenRects.h"

#include "engine/render/Collider.h"
#include "engine/space/Solid.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"

namespace Brackwen::Client {

using FTUE::RectInfo;
using FTUE::RectOffset;

static Rect BoundingRect(std::span<const Vec2> pixels, Vec2 screen) {
    Vec2 low = pixels.front(), high = low;
    for (const Vec2 p : pixels) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {{low.x / screen.x, low.y / screen.y}, {(high.x - low.x) / screen.x, (high.y - low.y) / screen.y}};
}

// Returns the collider's bounding box in local space.
static Bounds BoxOf(const Collider& collider) {
    Bounds box;
    const auto [center, size] = collider.GetExtent();
    box.Add(center - size * 0.5f);
    box.Add(center + size * 0.5f);
    return box;
}

std::optional<Rect> FindOnScreen(const SceneObject& object, const Camera* camera, bool ignoreCollider) {
    const Screen* device = Screen::Find(object);
    if (!device) return {};
    std::vector<Vec2> pixels;
    if (object.GetAbove<Canvas>()) {
        const auto [min, size] = object.Area;
        for (const Vec2 corner : {min, min + Vec2{size.x, 0}, min + Vec2{0, size.y}, min + size})
            pixels.push_back(LocalToScreen(object, corner));
        return BoundingRect(pixels, device->Size);
    }
    if (!camera) camera = object.GetWorld()->Root().GetBelow<Camera>(Among::Active);
    const Collider* collider = ignoreCollider ? nullptr : object.GetBelow<Collider>();
    const SceneObject& owner = collider ? collider->Owner() : object;
    const Bounds box = collider ? BoxOf(*collider) : BoundsOf(object);
    if (!camera || box.IsEmpty()) return {};
    const Matrix toWorld = owner.ToWorld();
    for (const float x : {box.low.x, box.high.x})
        for (const float y : {box.low.y, box.high.y})
            for (const float z : {box.low.z, box.high.z}) {
                const Vec3 pixel = camera->WorldToScreen((toWorld * Vec4{x, y, z, 1}).Xyz());
                pixels.push_back({pixel.x, pixel.y});
            }
    return BoundingRect(pixels, device->Size);
}

// Returns the first setting that exists. `offsets` begin with the most specific: the side, its axis, the whole
// rectangle.
template<class T>
static std::optional<T> FirstSetting(std::span<const RectOffset* const> offsets, std::optional<T> RectOffset::*part) {
    for (const RectOffset* offset : offsets)
        if (offset && offset->*part) return offset->*part;
    return {};
}

// Returns the new position of one side of a rectangle. `edge` is the position of the same side of the screen.
static float MoveSide(float center, float side, float edge, float pixels, std::array<const RectOffset*, 3> offsets) {
    if (const auto scale = FirstSetting(offsets, &RectOffset::Scale))
        side = (side - center) * static_cast<float>(scale->ToDouble()) + center;
    if (const auto part = FirstSetting(offsets, &RectOffset::ScaleToEdge))
        side += (edge - side) * static_cast<float>(part->ToDouble());
    const float outwards = static_cast<float>(FirstSetting(offsets, &RectOffset::PixelOffset).value_or(0)) / pixels;
    return edge > 0 ? side + outwards : side - outwards;
}

Rect Adjust(const RectInfo* info, Rect rect, Vec2 screen) {
    if (!info) return rect;
    const Vec2 center = rect.Center();
    Vec2 low = rect.min, high = rect.min + rect.size;
    if (const auto* x = info->XOffset.Get()) {
        low.x = MoveSide(center.x, low.x, 0, screen.x, {x->Left.Get(), x, info});
        high.x = MoveSide(center.x, high.x, 1, screen.x, {x->Right.Get(), x, info});
    }
    if (const auto* y = info->YOffset.Get()) {
        low.y = MoveSide(center.y, low.y, 0, screen.y, {y->Bottom.Get(), y, info});
        high.y = MoveSide(center.y, high.y, 1, screen.y, {y->Top.Get(), y, info});
    }
    return {low, high - low};
}

} // namespace Brackwen::Client
