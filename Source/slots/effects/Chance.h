#pragma once
// Random numbers and vectors that add variation to effects.
//
//     float seconds = Between(game.Random, 1, 3);
//     Vec3 speed = Between(game.Random, {-50, 100, 0}, {50, 200, 0});           x, y and z are independent
#include "core/random/LCGRandom.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

inline float Between(LCGRandom& random, float from, float to) { return Lerp(from, to, random.Float()); }
inline Vec3 Between(LCGRandom& random, Vec3 from, Vec3 to) {
    Vec3 drawn;
    drawn.x = Between(random, from.x, to.x);
    drawn.y = Between(random, from.y, to.y);
    drawn.z = Between(random, from.z, to.z);
    return drawn;
}

} // namespace ZodaDerira2
