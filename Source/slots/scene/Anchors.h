#pragma once
// The nine points of the screen from which the positions of a slot machine's art and controls are measured. Any object
// that fills the screen has the same ones, such as the game's view. An object with None stays where it is.
//
//     AnchorTo(button, AnchorLocation::LowerRight);                                // its position counts from there now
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
    None // new objects are placed in the middle
};
void Describe(DescriptionOf<AnchorLocation>& type);

std::optional<AnchorLocation> TryAnchorCalled(std::string_view name); // in upper or lower case, or its number
AnchorLocation AnchorCalled(std::string_view name);                   // the middle for an unknown name

void AnchorTo(SceneObject& object, AnchorLocation location);
void MoveToAnchor(SceneObject& object, const SceneObject& view, AnchorLocation location, Vec3 offset,
                  bool keepsDepth = true);

} // namespace ZodaDerira2
