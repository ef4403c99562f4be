#pragma once
// Reads and writes image files.
//
//     Bitmap seen = ReadPng("seen.png");
//     WritePng("copy.png", seen);
#include "engine/render/Bitmap.h"

#include <string>
#include <string_view>

namespace Qz::Engine {

bool IsPixels(std::string_view content);     // whether the content starts like a PNG or JPEG
int LongestSideOf(std::string_view content); // determined without decoding the pixels; 0 if the content is invalid
Bitmap ReadPng(const std::string& path);     // throws an IOException if the file can't be read
void WritePng(const std::string& path, const Bitmap& bitmap);

} // namespace Qz::Engine
