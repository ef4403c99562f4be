#pragma once
// Pixels in memory, from the upper left: red in the lowest byte, alpha in the highest, colours multiplied by it.
//
//     Bitmap seen = ReadPng("seen.png");
//     WritePng("copy.png", seen);
#include <cstdint>
#include <string>
#include <string_view>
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

bool IsPixels(std::string_view content);     // begins as a PNG or JPEG does
int LongestSideOf(std::string_view content); // of one, before its pixels take any memory; 0 if it can't be read
Bitmap ReadPng(const std::string& path);     // IOException if there is none
void WritePng(const std::string& path, const Bitmap& bitmap);

} // namespace Qz::Engine
