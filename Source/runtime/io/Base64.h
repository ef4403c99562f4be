#pragma once
// Base64 with the standard alphabet ("+" and "/"), with padding, and without line breaks.
//
//     std::string text = EncodeBase64(bytes);
//     std::vector<uint8_t> bytes = DecodeBase64(text);   // skips white space; throws FormatException for invalid text
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Qz {

std::string EncodeBase64(std::span<const uint8_t> bytes);
std::vector<uint8_t> DecodeBase64(std::string_view text);

} // namespace Qz
