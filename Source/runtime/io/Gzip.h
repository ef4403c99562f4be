#pragma once
// Gzip compression in memory.
//
//     std::vector<uint8_t> packed = CompressGzip(bytes);
//     std::vector<uint8_t> bytes = DecompressGzip(packed, 1 << 20);   // at most 1 MiB
//
// DecompressGzip throws FormatException if the data is invalid or incomplete, or if the result would exceed the limit.
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Qz {

std::vector<uint8_t> CompressGzip(std::span<const uint8_t> bytes);
std::vector<uint8_t> DecompressGzip(std::span<const uint8_t> packed, size_t maxSize);

} // namespace Qz
