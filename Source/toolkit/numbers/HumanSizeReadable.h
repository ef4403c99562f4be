#pragma once
// Formats byte counts in a human-readable form, using the device's number format.
//
//     HumanSizeReadable::GetBytesReadable(1536)     // "1.5 KB"
//     HumanSizeReadable::ToStringMB(1572864)        // "1.50 MB"
#include <cstdint>
#include <string>

namespace Qz::Core::Math::HumanSizeReadable {

std::string GetBytesReadable(int64_t bytes);
std::string ToStringMB(int64_t bytes);
std::string ToStringKB(int64_t bytes);

} // namespace Qz::Core::Math::HumanSizeReadable
