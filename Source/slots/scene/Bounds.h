#pragma once
// Calculates the area that an object covers in world coordinates.
//
//     Rect all = BoundsOf(frame);               // includes all active graphics on it and below it
//     if (all.Contains({coin.x, coin.y})) …
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Returns the bounds as of the last layout. If the object shows nothing, the result is an empty rectangle at its
// position.
Rect BoundsOf(const SceneObject& object);
Rect BoundsOf(Graphic& graphic); // the bounds of this graphic alone

} // namespace ZodaDerira2
