#pragma once
// Generates FPNLookupTable.h. The tables aren't computed at run time, because the math libraries of two devices may
// differ in the last digit:
//
//     FPNLookupTableWriter::CreateLookupTable("Source/core/numbers/FPNLookupTable.h");
#include <cstdint>
#include <filesystem>
#include <iosfwd>
#include <span>
#include <string_view>
#include <vector>

namespace Qz::Core::Math::FPNLookupTableWriter {

// BuildSineTable returns the sines of `count` angles from 0 to 90 degrees, and BuildArcSineTable the arc sines of
// `count` numbers from 0 to 1. All results are multiplied by 2^62.
std::vector<uint64_t> BuildSineTable(int32_t count);
std::vector<uint64_t> BuildArcSineTable(int32_t count);

void WriteTable(std::ostream& stream, std::string_view name, std::span<const uint64_t> table,
                std::string_view baseIndent, std::string_view indent);

void CreateLookupTable(const std::filesystem::path& path);

} // namespace Qz::Core::Math::FPNLookupTableWriter
