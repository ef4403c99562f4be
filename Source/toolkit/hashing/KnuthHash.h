#pragma once
// Multiplicative hashes of strings, computed from their UTF-16 code units.
//
//     uint64_t key = KnuthHash::Hash64("Prizes/Gold");
#include <cstdint>
#include <string_view>

namespace Qz::Core::Hashing::KnuthHash {

uint64_t Hash64(std::string_view text);
uint32_t Hash32(std::string_view text);

} // namespace Qz::Core::Hashing::KnuthHash
