#pragma once
// Finds system fonts for characters that the game's own fonts lack.
//
//     if (const auto font = FindSystemFont(U'茶', false)) …       // empty if no system font has the character
#include <optional>
#include <string>

namespace Qz::Engine {

struct FontFile {
    std::string path;
    int index = 0; // index of the font in the file
};

// Fonts with outlines draw letters, fonts with pictures draw emojis in colour.
std::optional<FontFile> FindSystemFont(char32_t character, bool hasPictures);

} // namespace Qz::Engine
