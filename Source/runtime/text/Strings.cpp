#include "runtime/text/Strings.h"

#include "runtime/text/Utf.h"

#include <algorithm>

namespace Qz {

namespace {

// A range of lower-case letters that all have the same distance to their capitals. `step` is 1 if the range contains
// every code point from first to last, and 2 if it contains every second one.
struct CaseRange {
    char16_t first;
    char16_t last;
    int8_t step;
    int16_t toUpper;
};

constexpr CaseRange cCaseRanges[] = {
    {'a', 'z', 1, -32},       {0x00E0, 0x00F6, 1, -32}, {0x00F8, 0x00FE, 1, -32}, {0x00FF, 0x00FF, 1, 121},
    {0x0101, 0x012F, 2, -1},  {0x0133, 0x0137, 2, -1},  {0x013A, 0x0148, 2, -1},  {0x014B, 0x0177, 2, -1},
    {0x017A, 0x017E, 2, -1},  {0x01A1, 0x01A5, 2, -1},  {0x01B0, 0x01B0, 1, -1},  {0x01CE, 0x01DC, 2, -1},
    {0x01DF, 0x01EF, 2, -1},  {0x01F9, 0x021F, 2, -1},  {0x0223, 0x0233, 2, -1},  {0x03AC, 0x03AC, 1, -38},
    {0x03AD, 0x03AF, 1, -37}, {0x03B1, 0x03C1, 1, -32}, {0x03C3, 0x03CB, 1, -32}, {0x03CC, 0x03CC, 1, -64},
    {0x03CD, 0x03CE, 1, -63}, {0x0430, 0x044F, 1, -32}, {0x0450, 0x045F, 1, -80}, {0x0461, 0x0481, 2, -1},
    {0x048B, 0x04BF, 2, -1},  {0x04C2, 0x04CE, 2, -1},  {0x04CF, 0x04CF, 1, -15}, {0x04D1, 0x052F, 2, -1},
    {0x0561, 0x0586, 1, -48}, {0x1E01, 0x1E95, 2, -1},  {0x1EA1, 0x1EFF, 2, -1},  {0xFF41, 0xFF5A, 1, -32},
};

template<char32_t (*Map)(char32_t) noexcept> std::string MapText(std::string_view text) {
    std::string mapped;
    mapped.reserve(text.size());
    for (size_t at = 0; at < text.size();) AppendUtf8(mapped, Map(DecodeUtf8(text, at)));
    return mapped;
}

// Returns how many bytes of `text` match `start`, or npos if `text` doesn't begin with `start`.
size_t MatchIgnoringCase(std::string_view text, std::string_view start) noexcept {
    size_t at = 0;
    for (size_t next = 0; next < start.size();) {
        if (at >= text.size() || ToUpper(DecodeUtf8(text, at)) != ToUpper(DecodeUtf8(start, next))) return text.npos;
    }
    return at;
}

} // namespace

bool IsBlank(char32_t c) noexcept {
    if (c < 0x80) return c == ' ' || (c >= '\t' && c <= '\r');
    constexpr char16_t cBlanks[] = {0x85, 0xA0, 0x1680, 0x2028, 0x2029, 0x202F, 0x205F, 0x3000};
    return (c >= 0x2000 && c <= 0x200A) || std::find(std::begin(cBlanks), std::end(cBlanks), c) != std::end(cBlanks);
}

bool IsBlank(std::string_view text) noexcept { return Trim(text).empty(); }

std::string_view Trim(std::string_view text) noexcept {
    size_t first = text.size(), end = 0;
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        if (IsBlank(DecodeUtf8(text, at))) continue;
        first = std::min(first, start);
        end = at;
    }
    return end ? text.substr(first, end - first) : std::string_view();
}

std::string_view Trim(std::string_view text, std::string_view characters) noexcept {
    const size_t first = text.find_first_not_of(characters);
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(characters) + 1 - first);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (size_t start = 0;;) {
        const size_t end = std::min(text.find(separator, start), text.size());
        pieces.push_back(text.substr(start, end - start));
        if (end == text.size()) return pieces;
        start = end + 1;
    }
}

std::string Replace(std::string_view text, std::string_view oldPart, std::string_view newPart) {
    std::string result;
    size_t start = 0;
    for (size_t found; !oldPart.empty() && (found = text.find(oldPart, start)) != text.npos;
         start = found + oldPart.size())
        result.append(text.substr(start, found - start)).append(newPart);
    return result.append(text.substr(start));
}

char32_t ToUpper(char32_t character) noexcept {
    for (const CaseRange& range : cCaseRanges) {
        if (character < range.first) break;
        if (character <= range.last && (character - range.first) % static_cast<char32_t>(range.step) == 0)
            return character + static_cast<char32_t>(range.toUpper);
    }
    return character;
}

char32_t ToLower(char32_t character) noexcept {
    for (const CaseRange& range : cCaseRanges) {
        const char32_t lower = character - static_cast<char32_t>(range.toUpper);
        if (lower >= range.first && lower <= range.last &&
            (lower - range.first) % static_cast<char32_t>(range.step) == 0)
            return lower;
    }
    return character;
}

std::string ToUpper(std::string_view text) { return MapText<ToUpper>(text); }
std::string ToLower(std::string_view text) { return MapText<ToLower>(text); }

bool EqualsIgnoringCase(std::string_view a, std::string_view b) noexcept { return MatchIgnoringCase(a, b) == a.size(); }

bool StartsWithIgnoringCase(std::string_view text, std::string_view start) noexcept {
    return MatchIgnoringCase(text, start) != text.npos;
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) noexcept {
    for (size_t at = 0; at < text.size(); DecodeUtf8(text, at))
        if (StartsWithIgnoringCase(text.substr(at), part)) return true;
    return part.empty();
}

size_t HashIgnoringCase::operator()(std::string_view text) const noexcept {
    uint64_t hash = 0xCBF29CE484222325;
    for (size_t at = 0; at < text.size();) hash = (hash ^ ToUpper(DecodeUtf8(text, at))) * 0x100000001B3;
    return static_cast<size_t>(hash);
}

} // namespace Qz
