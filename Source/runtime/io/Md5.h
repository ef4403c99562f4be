#pragma once
// MD5 hashes, for ids and checksums that other programs also compute. MD5 isn't secure.
//
//     std::array<uint8_t, 16> digest = Md5(text);
#include <array>
#include <cstdint>
#include <span>
#include <string_view>

namespace Qz {

std::array<uint8_t, 16> Md5(std::span<const uint8_t> bytes);
std::array<uint8_t, 16> Md5(std::string_view text);

} // namespace Qz
