#pragma once
// The nine points of the screen from which a slot machine's art and controls count their places. They are those of any
// object that fills the screen, as the game's view does. What has None stays where it is.
//
//     AnchorTo(button, AnchorLocation::LowerRight);                                // its position counts from there now
//     MoveToAnchor(coin, view, AnchorLocation::UpperCenter, {0, -80, 0});          // whatever it stands below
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
    None // new things stand in the middle
};
void Describe(DescriptionOf<AnchorLocation>& type);

std::optional<AnchorLocation> TryAnchorCalled(std::string_view name); // in any case, or its number
AnchorLocation AnchorCalled(std::string_view name);                   // the middle for any name that is none

void AnchorTo(SceneObject& object, AnchorLocation location);
void MoveToAnchor(SceneObject& object, const SceneObject& view, AnchorLocation location, Vec3 offset,
                  bool keepsDepth = true);

} // namespace ZodaDerira2
