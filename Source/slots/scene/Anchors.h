#pragma once
// The nine points of a rectangle, usually the screen, from which the positions of a slot machine's art and controls are
// measured: its corners, the middles of its sides, and its centre.
//
//     AnchorTo(button, AnchorLocation::LowerRight);                                // measures its position from there
//     MoveToAnchor(coin, view, AnchorLocation::UpperCenter, {0, -80, 0});          // whatever its parent is
//     const auto location = TryAnchorCalled("lowerright");                         // or "8"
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

std::optional<AnchorLocation> TryAnchorCalled(std::string_view name); // in upper or lower case, or its number
AnchorLocation AnchorCalled(std::string_view name);                   // the middle for an unknown name

void AnchorTo(SceneObject& object, AnchorLocation location);
void MoveToAnchor(SceneObject& object, const SceneObject& view, AnchorLocation location, Vec3 offset,
                  bool keepsDepth = true);

} // namespace ZodaDerira2
