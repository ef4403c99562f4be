#include "runtime/io/Base64.h"

#include "runtime/Exception.h"

#include <array>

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

std::string EncodeBase64(std::span<const uint8_t> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* out = text.data();
    for (size_t at = 0; at < bytes.size(); at += 3, out += 4) {
        size_t count = std::min<size_t>(3, bytes.size() - at);
        uint32_t group = 0;
        for (size_t i = 0; i < count; ++i) group |= static_cast<uint32_t>(bytes[at + i]) << (16 - 8 * i);
        for (size_t i = 0; i <= count; ++i) out[i] = cAlphabet[(group >> (18 - 6 * i)) & 63];
    }
    return text;
}

std::vector<uint8_t> DecodeBase64(std::string_view text) {
    std::vector<uint8_t> bytes;
    bytes.reserve(text.size() / 4 * 3);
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
    size_t left = digits % 4; // of the last group: two digits hold one byte, three hold two
    if (left == 1 || padding != (left ? 4 - left : 0)) throw FormatException("The text is not valid base64.");
    if (left) {
        group <<= 6 * padding;
        bytes.push_back(static_cast<uint8_t>(group >> 16));
        if (left == 3) bytes.push_back(static_cast<uint8_t>(group >> 8));
    }
    return bytes;
}

} // namespace Qz
