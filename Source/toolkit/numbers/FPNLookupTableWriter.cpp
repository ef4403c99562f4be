#include "toolkit/numbers/FPNLookupTableWriter.h"

#include "runtime/Exception.h"

#include <cmath>
#include <fstream>

namespace Qz::Core::Math::FPNLookupTableWriter {

static std::vector<uint64_t> BuildTable(int32_t count, double (*valueAt)(double part)) {
    if (count < 2) throw ArgumentException("count must greater than one");
    std::vector<uint64_t> table;
    for (int32_t i = 0; i < count; ++i) table.push_back(static_cast<uint64_t>(valueAt(i / (count - 1.0)) * 0x1p62));
    return table;
}

std::vector<uint64_t> BuildSineTable(int32_t count) {
    return BuildTable(count, [](double part) { return std::sin(part * 3.141592653589793 * 0.5); });
}

std::vector<uint64_t> BuildArcSineTable(int32_t count) {
    return BuildTable(count, [](double part) { return std::asin(part); });
}

void WriteTable(std::ostream& stream, std::string_view name, std::span<const uint64_t> table,
                std::string_view baseIndent, std::string_view indent) {
    if (name.empty()) throw ArgumentException("name cannot be null or empty");
    if (table.empty()) throw ArgumentException("table cannot be null or empty");
    stream << baseIndent << "#pragma region " << name << '\n';
    stream << baseIndent << "static constexpr int64_t " << name << "[] =\n";
    stream << baseIndent << "{\n";
    for (size_t i = 0; i < table.size(); ++i) {
        stream << baseIndent << indent << "int64_t(" << table[i]
               << "ull >> (FixedPointNumber::MaxBitPrecision - FixedPointNumber::FractionalBits))"
               << (i + 1 < table.size() ? ",\n" : "\n");
    }
    stream << baseIndent << "};\n";
    stream << baseIndent << "#pragma endregion " << name << '\n';
}

void CreateLookupTable(const std::filesystem::path& path) {
    std::ofstream file;
    file.exceptions(std::ios::failbit | std::ios::badbit);
    try {
        file.open(path);
        file << "// The tables of the fixed-point trigonometry, written by FPNLookupTableWriter.\n"
                "#pragma once\n"
                "#include \"core/numbers/FixedPointNumber.h\"\n"
                "\n"
                "// clang-format off\n"
                "namespace Qz::Core::Math\n"
                "{\n"
                "    struct FPNLookupTable\n"
                "    {\n";
        WriteTable(file, "Sine", BuildSineTable(2048), "        ", "    ");
        file << '\n';
        WriteTable(file, "ArcSine", BuildArcSineTable(2048), "        ", "    ");
        file << "    };\n"
                "}\n";
        file.close();
    } catch (const std::ios::failure& failure) {
        throw IOException("Can't write the lookup tables to " + path.string() + ".", std::current_exception());
    }
}

} // namespace Qz::Core::Math::FPNLookupTableWriter
