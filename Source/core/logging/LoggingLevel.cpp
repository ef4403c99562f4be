#include "core/logging/LoggingLevel.h"

#include "runtime/types/Describe.h"

#include <algorithm>

namespace Qz::Utils {

QZ_ENUMERATION(LoggingLevel, None, Forced, Error, Warning, Normal, Debug, Verbose)

namespace LoggerHelper {

std::string_view LongString(LoggingLevel level) noexcept {
    constexpr std::string_view cNames[] = {"", "Forced", "Error", "Warning", "Normal", "Debug", "Verbose"};
    return cNames[std::clamp(static_cast<int32_t>(level), 0, static_cast<int32_t>(std::size(cNames)) - 1)];
}

std::string_view ShortString(LoggingLevel level) noexcept { return LongString(level).substr(0, 1); }

} // namespace LoggerHelper

} // namespace Qz::Utils
