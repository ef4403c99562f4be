#pragma once
// The fonts of the player's device: they have characters that the game's own don't.
//
//     if (const auto font = FindSystemFont(U'茶')) …       // empty if the device doesn't have it, either
#include <optional>
#include <string>

namespace Qz::Engine {

struct FontFile {
    std::string path;
    int index = 0; // which font of the file, which may have several
};

std::optional<FontFile> FindSystemFont(char32_t character);

} // namespace Qz::Engine
