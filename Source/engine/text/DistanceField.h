#pragma once
// Converts the bitmap of a glyph to a distance field, from which the shader draws the glyph.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// `covered` has, for each pixel, how much of it the glyph covers, 0 to 255. The result is larger by `spread` on each
// side. Its alpha is 128 on the glyph's edge, 255 at the distance `spread` inside, and 0 at that distance outside.
Bitmap MakeDistanceField(const uint8_t* covered, int width, int height, int pitch, int spread);

} // namespace Qz::Engine
