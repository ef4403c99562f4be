#pragma once
// Gzip, in memory.
//
//     std::vector<uint8_t> packed = CompressGzip(bytes);
//     std::vector<uint8_t> bytes = DecompressGzip(packed, 1 << 20);   // never more than this many bytes
//
// Throws FormatException if the data isn't complete gzip data, or unpacks to more than the limit.
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Qz {

std::vector<uint8_t> CompressGzip(std::span<const uint8_t> bytes);
std::vector<uint8_t> DecompressGzip(std::span<const uint8_t> packed, size_t maxSize);

} // namespace Qz
