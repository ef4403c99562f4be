#include "runtime/io/Base64.h"

#include "runtime/Exception.h"

#include <array>
#include <cstring>

namespace Qz {

static constexpr std::string_view cAlphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
static constexpr uint8_t cNoDigit = 0xFF, cBlank = 0xFE;

static constexpr std::array<uint8_t, 256> cDigits = [] {
    std::array<uint8_t, 256> digits;
    digits.fill(cNoDigit);
    for (size_t i = 0; i < cAlphabet.size(); ++i) digits[static_cast<uint8_t>(cAlphabet[i])] = static_cast<uint8_t>(i);
    for (char blank : {' ', '\t', '\n', '\v', '\f', '\r'}) digits[static_cast<uint8_t>(blank)] = cBlank;
    return digits;
}();

// Lookup tables that speed up the conversion of long texts. cPairs contains all pairs of digits. cDigitBits contains
// the bits of each digit, shifted to each of the four positions in a group.
static constexpr auto cPairs = [] {
    std::array<std::array<char, 2>, 4096> pairs{};
    for (size_t i = 0; i < pairs.size(); ++i) pairs[i] = {cAlphabet[i >> 6], cAlphabet[i & 63]};
    return pairs;
}();
static constexpr uint32_t cInvalidGroup = 1u << 31;
static constexpr auto cDigitBits = [] {
    std::array<std::array<uint32_t, 256>, 4> bits{};
    for (size_t place = 0; place < 4; ++place)
        for (size_t i = 0; i < 256; ++i)
            bits[place][i] = cDigits[i] > 63 ? cInvalidGroup : uint32_t{cDigits[i]} << (18 - 6 * place);
    return bits;
}();

static void EncodeGroup(uint32_t group, char* out, size_t digits) {
    for (size_t i = 0; i < digits; ++i) out[i] = cAlphabet[(group >> (18 - 6 * i)) & 63];
}

std::string EncodeBase64(std::span<const uint8_t> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* out = text.data();
    size_t at = 0;
    for (; at + 3 <= bytes.size(); at += 3, out += 4) {
        const auto group = static_cast<uint32_t>(bytes[at] << 16 | bytes[at + 1] << 8 | bytes[at + 2]);
        std::memcpy(out, cPairs[group >> 12].data(), 2);
        std::memcpy(out + 2, cPairs[group & 4095].data(), 2);
    }
    if (const size_t left = bytes.size() - at; left == 2)
        EncodeGroup(static_cast<uint32_t>(bytes[at] << 16 | bytes[at + 1] << 8), out, 3);
    else if (left == 1)
        EncodeGroup(static_cast<uint32_t>(bytes[at] << 16), out, 2);
    return text;
}

// Decodes groups of four digits, up to the first group that contains another character, such as white space. Returns
// the number of characters decoded.
static size_t DecodeGroups(std::string_view text, std::vector<uint8_t>& bytes) {
    bytes.resize(text.size() / 4 * 3);
    uint8_t* out = bytes.data();
    size_t at = 0;
    for (; at + 4 <= text.size(); at += 4, out += 3) {
        const auto digit = [&](size_t i) { return cDigitBits[i][static_cast<uint8_t>(text[at + i])]; };
        const uint32_t group = digit(0) | digit(1) | digit(2) | digit(3);
        if (group & cInvalidGroup) break;
        out[0] = static_cast<uint8_t>(group >> 16);
        out[1] = static_cast<uint8_t>(group >> 8);
        out[2] = static_cast<uint8_t>(group);
    }
    bytes.resize(at / 4 * 3);
    return at;
}

std::vector<uint8_t> DecodeBase64(std::string_view text) {
    std::vector<uint8_t> bytes;
    text.remove_prefix(DecodeGroups(text, bytes));
    uint32_t group = 0;
    size_t digits = 0, padding = 0;
    for (char character : text) {
        uint8_t digit = cDigits[static_cast<uint8_t>(character)];
        if (digit == cBlank) continue;
        if (character == '=') {
            ++padding;
            continue;
        }
        if (digit == cNoDigit || padding) throw FormatException("The text is not valid base64.");
        group = group << 6 | digit;
        if (++digits % 4) continue;
        for (int shift : {16, 8, 0}) bytes.push_back(static_cast<uint8_t>(group >> shift));
        group = 0;
    }
    // The last group may be incomplete: two digits hold one byte, three hold two.
    size_t left = digits % 4;
    if (left == 1 || padding != (left ? 4 - left : 0)) throw FormatException("The text is not valid base64.");
    if (left) {
        group <<= 6 * padding;
        bytes.push_back(static_cast<uint8_t>(group >> 16));
        if (left == 3) bytes.push_back(static_cast<uint8_t>(group >> 8));
    }
    return bytes;
}

} // namespace Qz
