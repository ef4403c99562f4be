#pragma once
// The interfaces of loggers. Each message has a level, and a channel named after the class or subsystem that logs it.
//
//     class Hud : public Object {
//         Ref<IChannelLogger> _logger;                                  // may be null
//         void OnLost() { LoggerHelper::LogIfNotNull(_logger, "Hud", LoggingLevel::Error, "Lost {0}", name); }
//
// Most code logs through QzLogger.h instead. A logger only formats the messages that it accepts. Logging never fails: a
// malformed format string is written as it is. Loggers may be called from any thread.
#include "core/logging/LoggingLevel.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Format.h"
#include "runtime/time/DateTime.h"

namespace Qz::Utils {

class IChannelLogger {
public:
    virtual ~IChannelLogger() = default;
    virtual void Log(std::string_view channel, LoggingLevel level, std::string_view message) = 0;
    virtual void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) = 0;
};

// A logger for code that writes to a single channel.
class ILogger {
public:
    virtual ~ILogger() = default;
    virtual void Log(LoggingLevel level, std::string_view message) = 0;
    virtual void Log(LoggingLevel level, std::string_view format, TextArguments args) = 0;
};

namespace LoggerHelper {

template<HasText... Args>
void LogIfNotNull(const Ref<IChannelLogger>& logger, std::string_view channel, LoggingLevel level,
                  std::string_view message, const Args&... args) {
    if (!logger) return;
    if constexpr (sizeof...(args) == 0)
        logger->Log(channel, level, message);
    else
        logger->Log(channel, level, message, std::initializer_list<TextArgument>{args...});
}
template<HasText... Args>
void LogIfNotNull(const Ref<ILogger>& logger, LoggingLevel level, std::string_view message, const Args&... args) {
    if (!logger) return;
    if constexpr (sizeof...(args) == 0)
        logger->Log(level, message);
    else
        logger->Log(level, message, std::initializer_list<TextArgument>{args...});
}

} // namespace LoggerHelper

// Functions that format a message as a log line.
namespace ChannelLoggerHelpers {

std::string FormatStandard(std::string_view channel, LoggingLevel level, std::string_view message); // "Hud E Lost"
std::string FormatWithThreadID(std::string_view channel, LoggingLevel level, std::string_view message);
std::string FormatWithThreadIDAndTime(std::string_view channel, LoggingLevel level, std::string_view message);

} // namespace ChannelLoggerHelpers

// The device's local time.
DateTime LocalNow();

} // namespace Qz::Utils
