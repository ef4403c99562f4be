#pragma once
// Converts a plain glyph to the distances from which the shader draws it.
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

// `covered` has, for each pixel, how much of it the glyph covers, 0 to 255. The result is larger by `spread` on each
// side; its alpha is 128 on the edge, 255 that far inside, 0 that far outside.
Bitmap MakeDistanceField(const uint8_t* covered, int width, int height, int pitch, int spread);

} // namespace Qz::Engine
