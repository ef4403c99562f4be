#pragma once
// Bytes as text: the standard alphabet with "+" and "/", padded, without line breaks.
//
//     std::string text = EncodeBase64(bytes);
//     std::vector<uint8_t> bytes = DecodeBase64(text);   // FormatException if it isn't Base64; white space is skipped
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Qz {

std::string EncodeBase64(std::span<const uint8_t> bytes);
std::vector<uint8_t> DecodeBase64(std::string_view text);

} // namespace Qz
