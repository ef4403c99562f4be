#include "runtime/text/Utf.h"

#include <algorithm>
#include <cstring>

namespace Qz {

namespace {

struct Lead {
    int length; // length of the whole sequence; 0 if no sequence begins with this byte
    // The valid range of the second byte. It excludes overlong encodings, surrogates, and code points above U+10FFFF.
    unsigned char lowestSecond;
    unsigned char highestSecond;
};

constexpr Lead LeadOf(unsigned char byte) {
    if (byte < 0xC2 || byte > 0xF4) return {0, 0, 0};
    if (byte < 0xE0) return {2, 0x80, 0xBF};
    if (byte < 0xF0)
        return {3, byte == 0xE0 ? uint8_t{0xA0} : uint8_t{0x80}, byte == 0xED ? uint8_t{0x9F} : uint8_t{0xBF}};
    return {4, byte == 0xF0 ? uint8_t{0x90} : uint8_t{0x80}, byte == 0xF4 ? uint8_t{0x8F} : uint8_t{0xBF}};
}

} // namespace

char32_t DecodeUtf8(std::string_view text, size_t& at) noexcept {
    const auto byteAt = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byteAt(at++);
    if (first < 0x80) return first;
    const Lead lead = LeadOf(first);
    if (!lead.length) return cReplacementCharacter;
    char32_t character = first & (0x7F >> lead.length);
    for (int i = 1; i < lead.length; ++i, ++at) {
        const unsigned char lowest = i == 1 ? lead.lowestSecond : 0x80, highest = i == 1 ? lead.highestSecond : 0xBF;
        if (at >= text.size() || byteAt(at) < lowest || byteAt(at) > highest) return cReplacementCharacter;
        character = character << 6 | (byteAt(at) & 0x3F);
    }
    return character;
}

void AppendUtf8(std::string& out, char32_t character) {
    if (character > 0x10FFFF || (character >= 0xD800 && character <= 0xDFFF)) character = cReplacementCharacter;
    if (character < 0x80) {
        out += static_cast<char>(character);
        return;
    }
    const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    out += static_cast<char>((0xF00 >> (following + 1) & 0xFF) | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i) out += static_cast<char>(0x80 | (character >> 6 * i & 0x3F));
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (char16_t unit : Utf16Units(text)) units += unit;
    return units;
}

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t character = text[i];
        const bool isPair = (character & 0xFC00) == 0xD800 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
        if (isPair) character = 0x10000 + ((character & 0x3FF) << 10) + (text[++i] & 0x3FF);
        AppendUtf8(bytes, character);
    }
    return bytes;
}

std::string ReplaceInvalidUtf8(std::string text) {
    if (std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; })) return text;
    std::string mended;
    mended.reserve(text.size());
    for (size_t at = 0; at < text.size();) AppendUtf8(mended, DecodeUtf8(text, at));
    return mended;
}

int32_t CountUtf16(std::string_view text) noexcept {
    size_t at = 0; // first counts ASCII characters, eight at a time
    for (uint64_t word; at + sizeof word <= text.size(); at += sizeof word) {
        std::memcpy(&word, text.data() + at, sizeof word);
        if (word & 0x8080808080808080) break;
    }
    auto count = static_cast<int32_t>(at);
    while (at < text.size()) count += DecodeUtf8(text, at) > 0xFFFF ? 2 : 1;
    return count;
}

std::string_view CutToUtf16Units(std::string_view text, int32_t units) noexcept {
    size_t at = 0;
    for (size_t next = 0; next < text.size(); at = next) {
        units -= DecodeUtf8(text, next) > 0xFFFF ? 2 : 1;
        if (units < 0) break;
    }
    return text.substr(0, at);
}

} // namespace Qz
