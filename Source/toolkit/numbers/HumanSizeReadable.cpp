#include "toolkit/numbers/HumanSizeReadable.h"

#include "runtime/text/Culture.h"
#include "runtime/text/Format.h"

namespace Qz::Core::Math::HumanSizeReadable {

std::string GetBytesReadable(int64_t bytes) {
    constexpr const char* cUnits[] = {"KB", "MB", "GB", "TB", "PB", "EB"};
    const int64_t magnitude = bytes < 0 ? -bytes : bytes; // INT64_MIN stays negative, and is shown in bytes
    for (int32_t unit = 5; unit >= 0; --unit) {
        if (magnitude < int64_t{1} << (10 * (unit + 1))) continue;
        // MB are computed from whole KB, GB from whole MB, and so on.
        const double readable = static_cast<double>(bytes >> (10 * unit)) / 1024;
        return TextOf(readable, "0.### ", DeviceCulture()) + cUnits[unit];
    }
    return TextOf(bytes, "0 B", DeviceCulture());
}

std::string ToStringMB(int64_t bytes) {
    return Format(DeviceCulture(), "{0:0.00} MB", static_cast<float>(bytes) / 1024 / 1024);
}
std::string ToStringKB(int64_t bytes) {
    return Format(DeviceCulture(), "{0:0.00} KB", static_cast<float>(bytes) / 1024);
}

} // namespace Qz::Core::Math::HumanSizeReadable
