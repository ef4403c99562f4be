#pragma once
// The importance of a log message. Lower values are more important. A logger accepts messages whose level is at most
// its own.
//
//     if (Accepts(_level, LoggingLevel::Debug)) …
//     LoggerHelper::ShortString(LoggingLevel::Error)     // "E"; TextOf(level) returns the full name
#include <cstdint>
#include <string_view>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Utils {

enum class LoggingLevel : int32_t { None, Forced, Error, Warning, Normal, Debug, Verbose };

void Describe(DescriptionOf<LoggingLevel>& type);

constexpr bool Accepts(LoggingLevel loggerLevel, LoggingLevel messageLevel) noexcept {
    return messageLevel <= loggerLevel;
}

namespace LoggerHelper {

// Return an empty string for None. Values that are out of range count as the nearest level.
std::string_view ShortString(LoggingLevel level) noexcept;
std::string_view LongString(LoggingLevel level) noexcept;

} // namespace LoggerHelper

} // namespace Qz::Utils
