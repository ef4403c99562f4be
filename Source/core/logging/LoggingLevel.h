#pragma once
// How much a message matters. A lower value matters more; a logger takes what is at its own level or below.
//
//     if (Accepts(_level, LoggingLevel::Debug)) …
//     LoggerHelper::ShortString(LoggingLevel::Error)     // "E"; the whole name is TextOf(level)
#include <cstdint>
#include <string_view>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Utils {

enum class LoggingLevel : int32_t { None, Forced, Error, Warning, Normal, Debug, Verbose };

void Describe(DescriptionOf<LoggingLevel>& type);

constexpr bool Accepts(LoggingLevel loggers, LoggingLevel messages) noexcept { return messages <= loggers; }

namespace LoggerHelper {

// The text is empty for None. Values beyond the ends count as the nearest level.
std::string_view ShortString(LoggingLevel level) noexcept;
std::string_view LongString(LoggingLevel level) noexcept;

} // namespace LoggerHelper

} // namespace Qz::Utils
