#pragma once
// The area that an object covers in the world.
//
//     Rect all = BoundsOf(frame);               // around all active pictures and texts on it and below it
//     if (all.Contains({coin.x, coin.y})) …
#include "slots/Names.h"

namespace ZodaDerira2 {

// Uses the last layout. The area of an object that shows nothing is the point where it is.
Rect BoundsOf(const SceneObject& object);

} // namespace ZodaDerira2
