#pragma once
// Reads and writes pictures as files.
//
//     Bitmap seen = ReadPng("seen.png");
//     WritePng("copy.png", seen);
#include "engine/render/Bitmap.h"

#include <string>
#include <string_view>

namespace Qz::Engine {

bool IsPixels(std::string_view content);     // whether it begins like a PNG or JPEG
int LongestSideOf(std::string_view content); // found without loading the pixels; 0 if it can't be read
Bitmap ReadPng(const std::string& path);     // IOException if it can't be read
void WritePng(const std::string& path, const Bitmap& bitmap);

} // namespace Qz::Engine
