#pragma once
// The nine anchor points of a rectangle, usually the screen: its corners, the midpoints of its sides, and its centre.
// The art and controls of slot machines are positioned relative to these points.
//
//     AnchorTo(button, AnchorLocation::LowerRight);                               // position relative to that corner
//     MoveToAnchor(coin, view, AnchorLocation::UpperCenter, {0, -80, 0});         // regardless of its parent
//     const auto location = TryParseAnchor("lowerright");                         // or "8"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class AnchorLocation : int32_t {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
    None // MoveToAnchor leaves the object where it is; AnchorTo uses the centre
};
void Describe(DescriptionOf<AnchorLocation>& type);

std::optional<AnchorLocation> TryParseAnchor(std::string_view name); // accepts a number or a case-insensitive name
AnchorLocation ParseAnchor(std::string_view name);                   // MiddleCenter if the name is unknown

void AnchorTo(SceneObject& object, AnchorLocation location);
void MoveToAnchor(SceneObject& object, const SceneObject& view, AnchorLocation location, Vec3 offset,
                  bool keepsDepth = true);

} // namespace ZodaDerira2
