#pragma once
// The fonts of the player's device: they write what the game's own can't.
//
//     if (const auto font = FindSystemFont(U'茶')) …       // none if the device can't write that either
#include <optional>
#include <string>

namespace Qz::Engine {

struct FontFile {
    std::string path;
    int index = 0; // of the font in the file, which may have several
};

std::optional<FontFile> FindSystemFont(char32_t character);

} // namespace Qz::Engine
