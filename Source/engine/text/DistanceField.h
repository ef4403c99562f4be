#pragma once
// Converts the bitmap of a glyph to a distance field, from which the shader draws the glyph at any size.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// `coverage` contains the part of each pixel that the glyph covers, from 0 to 255. The result is larger by `spread` on
// each side. Its alpha is 128 on the glyph's edge, 255 at the distance `spread` inside, and 0 at that distance outside.
Bitmap MakeDistanceField(const uint8_t* coverage, int width, int height, int pitch, int spread);

} // namespace Qz::Engine
