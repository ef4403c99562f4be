#pragma once
// Answers questions about texts in any script, by the rules of Unicode. All positions are indexes of bytes.
//
//     for (size_t at = 0; at < text.size(); at = EndOfLetter(text, at)) …     // each letter with its accents
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

namespace Qz::Engine {

// Return where the letter or emoji that starts at `start` ends, or where the one that ends at `end` starts. Accents and
// all parts of an emoji belong to it.
size_t EndOfLetter(std::string_view text, size_t start);
size_t StartOfLetter(std::string_view text, size_t end);

// Returns whether the character is shown as a picture. The next one may ask for it, as in "❤️" and "☝🏽".
bool IsEmoji(char32_t character, char32_t next);

// How a text is read. Levels tell how deep a reading direction is nested in others: in an English text, Hebrew words
// have level 1, and numbers between them level 2. Odd levels are read from right to left.
struct Reading {
    explicit Reading(std::string_view text);

    bool startsOnRight = false;
    std::vector<uint8_t> levels; // of each byte
    std::vector<bool> mayBreak;  // for each byte, whether a line may start there
};

// Returns the indexes of the parts of a line from left to right.
std::vector<int32_t> OrderFromLeft(const std::vector<uint8_t>& levels);

} // namespace Qz::Engine
