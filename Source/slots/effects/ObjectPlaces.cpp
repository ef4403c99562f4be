#include "slots/effects/ObjectPlaces.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "slots/scene/Bounds.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(ObjectCommandAnchor, Component, (toggle, objectToCommand, anchor), "positionOffset")
QZ_ENUMERATION(RendererBoundsAnchor::Direction, Left, Right, Top, Bottom)
QZ_COMPONENT_WITH_METHODS(RendererBoundsAnchor, Component,
                          (Target, AnchorLocation, Padding, RunOnlyOnce, WithBoundSize),
                          (UpdateAnchor, AnchorX, AnchorY))

void ObjectFolder::Describe(DescriptionOf<ObjectFolder>& type) {
    using Self = ObjectFolder;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, rootFold, foldFlat, foldNormal, foldReverse, fold, pageSize)
    type.Method("SetSpacing", &Self::SetSpacing);
}

void ObjectCommandAnchor::Start() {
    if (!objectToCommand)
        QzLogger::LogNormal("Slots", "WARNING: Object to anchor is missing! Try dragging the object you want to "
                                     "anchor to the 'Object To Command' field in the inspector");
}
void ObjectCommandAnchor::Update() {
    const SceneObject* view = SlotGame::Of(*this).View.Get();
    if (toggle && objectToCommand && view) MoveToAnchor(*objectToCommand, *view, anchor, {}, false);
}

void RendererBoundsAnchor::UpdateAnchor() {
    if (!Target) return QzLogger::LogWarning("Slots", "Cannot anchor to null target.");
    LayOutNow(Owner());
    const Rect bounds = BoundsOf(*Target);
    const Vec3 place = Target->WorldPosition(); // included in the bounds, as a square of one unit
    const Vec2 low{std::min(bounds.min.x, place.x - 0.5f), std::min(bounds.min.y, place.y - 0.5f)},
        high{std::max(bounds.min.x + bounds.size.x, place.x + 0.5f),
             std::max(bounds.min.y + bounds.size.y, place.y + 0.5f)};
    const Vec2 away = (WithBoundSize ? BoundsOf(Owner()).size * 0.5f : Vec2()) + Vec2{Padding, Padding};
    switch (AnchorLocation) {
    case Direction::Left: return AnchorX(low.x - away.x);
    case Direction::Right: return AnchorX(high.x + away.x);
    case Direction::Top: return AnchorY(high.y + away.y);
    case Direction::Bottom: return AnchorY(low.y - away.y);
    }
}
// Scripts may pass a NaN.
static float NumberOr0(float number) { return std::isnan(number) ? 0 : number; }

void RendererBoundsAnchor::AnchorX(float targetX) {
    if (Target) Owner().SetWorldPosition({NumberOr0(targetX), Target->WorldPosition().y, Owner().WorldPosition().z});
}
void RendererBoundsAnchor::AnchorY(float targetY) {
    if (Target) Owner().SetWorldPosition({Target->WorldPosition().x, NumberOr0(targetY), Owner().WorldPosition().z});
}

void ObjectFolder::LateUpdate() {
    const Vec3 own = Owner().Place.turn;
    const std::pair<const Group&, float> folded[] = {
        {foldFlat, 0.0f}, {rootFold, fold * 0.5f}, {foldNormal, fold}, {foldReverse, -fold}};
    for (const auto& [group, degrees] : folded)
        for (const auto& object : group)
            if (object) object->Place.turn = {own.x, degrees, own.z};
}

void ObjectFolder::SetSpacing() {
    const Vec3 own = LocalPosition(Owner());
    for (const Group* group : {&foldFlat, &foldNormal, &foldReverse})
        for (const auto& object : *group)
            if (object) SetLocalPosition(*object, {pageSize, own.y, own.z});
}

} // namespace ZodaDerira2
