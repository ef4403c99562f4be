#include "slots/scene/Anchors.h"

#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(AnchorLocation, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
               LowerCenter, LowerRight, None)

std::optional<AnchorLocation> TryParseAnchor(std::string_view name) {
    const auto number = TryParse<int64_t>(name);
    for (const Enumerator& location : TypeOf<AnchorLocation>().Enumerators())
        if (EqualsIgnoringCase(location.name, name) || location.value == number)
            return static_cast<AnchorLocation>(location.value);
    return std::nullopt;
}

AnchorLocation ParseAnchor(std::string_view name) {
    return TryParseAnchor(name).value_or(AnchorLocation::MiddleCenter);
}

// Returns the distance of the anchor from the lower left corner of a rectangle, as a fraction of the rectangle's size.
static Vec2 ShareOf(AnchorLocation location) {
    if (location == AnchorLocation::None) location = AnchorLocation::MiddleCenter;
    const auto at = static_cast<int32_t>(location);
    return {0.5f * static_cast<float>(at % 3), 1 - 0.5f * static_cast<float>(at / 3)};
}

void AnchorTo(SceneObject& object, AnchorLocation location) {
    object.Place.anchorMin = object.Place.anchorMax = ShareOf(location);
}

void MoveToAnchor(SceneObject& object, const SceneObject& view, AnchorLocation location, Vec3 offset, bool keepsDepth) {
    if (location == AnchorLocation::None) return;
    const float depth = object.Place.depth;
    const Vec2 point = view.Area.min + view.Area.size * ShareOf(location);
    object.SetWorldPosition((view.ToWorld() * Vec4{point.x, point.y, 0, 1}).Xyz() + offset);
    if (keepsDepth) object.Place.depth = depth;
}

} // namespace ZodaDerira2
