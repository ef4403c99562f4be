#include "features/city/CasinoLabelUpdater.h"

#include "engine/render/Collider.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

namespace Brackwen::Client {

QZ_COMPONENT(CasinoLabelUpdater, SmartBinder<ObjectModel>, Top, InFront)

// Returns the midpoint of the collider's upper (`side` is 1) or lower (`side` is -1) edge, in world coordinates.
static Vec3 MiddleOfEdge(const SceneObject& building, float side) {
    const auto* body = building.GetBelow<Collider>();
    if (!body) return building.WorldPosition();
    const auto [center, size] = body->GetExtent();
    return (body->Owner().ToWorld() * Vec4{center.x, center.y + side * size.y / 2, center.z, 1}).Xyz();
}

void CasinoLabelUpdater::LateUpdate() {
    const auto* canvas = _building ? _building->GetAbove<Canvas>() : nullptr;
    const Camera* camera = canvas ? canvas->GetCamera() : nullptr;
    if (!camera) return;
    const auto place = [&](SceneObject& object, float side) {
        const Vec3 pixel = camera->WorldToScreen(MiddleOfEdge(*_building, side));
        if (const auto at = ScreenToLocal(*object.Parent(), {pixel.x, pixel.y}); at && pixel.z > 0)
            object.Place.position = *at - object.Place.AnchorIn(object.Parent()->Area);
    };
    place(Owner(), -1);
    if (Top) place(*Top, 1);

    const Rect& screen = Owner().Parent()->Area;
    const float distance = std::abs(AreaInParent(Owner()).Center().x - screen.Center().x) / Owner().Place.size.x;
    for (const Handle<CanvasGroup>& part : InFront)
        if (part) part->Alpha = std::clamp(2 - 2 * distance, 0.0f, 1.0f);
}

} // namespace Brackwen::Client
