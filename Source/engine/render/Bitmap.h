#pragma once
// Pixels in memory, starting at the upper left. The lowest byte is red, the highest is alpha. Colours are
// premultiplied. PixelFiles.h reads and writes bitmaps.
#include <cstddef>
#include <cstdint>
#include <vector>

namespace Qz::Engine {

struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;

    Bitmap() = default;
    Bitmap(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * static_cast<size_t>(h)) {}
    uint32_t& At(int x, int y) { return pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + x]; }
    uint32_t At(int x, int y) const { return pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + x]; }
};

} // namespace Qz::Engine
