#pragma once
// The logging functions for general use.
//
//     QzLogger::LogError("IdMap", "No free ids");
//     QzLogger::LogWarning("Hud", "Missing {0} of {1:N0}", name, total);
//
// The host program sets the loggers during startup, before other threads log anything. Until then, messages are
// dropped.
#include "core/logging/ChannelLogger.h"

namespace Qz::Utils {
class BufferedChannelLogger;
}

namespace Qz::Core {

using Utils::IChannelLogger;
using Utils::LoggingLevel;

struct QzLogger {
    static inline Ref<IChannelLogger> DefaultLogger;
    static inline Ref<Utils::BufferedChannelLogger> BufferedLogger; // keeps the latest messages for error reports

    template<HasText... Args>
    static void Log(std::string_view channel, LoggingLevel level, std::string_view message, const Args&... args) {
        Utils::LoggerHelper::LogIfNotNull(DefaultLogger, channel, level, message, args...);
    }

#define QZ_LOG_AT(LEVEL)                                                                                               \
    template<HasText... Args>                                                                                          \
    static void Log##LEVEL(std::string_view channel, std::string_view message, const Args&... args) {                  \
        Log(channel, LoggingLevel::LEVEL, message, args...);                                                           \
    }
    QZ_LOG_AT(Forced)
    QZ_LOG_AT(Error)
    QZ_LOG_AT(Warning)
    QZ_LOG_AT(Normal)
    QZ_LOG_AT(Debug)
    QZ_LOG_AT(Verbose)
#undef QZ_LOG_AT
};

} // namespace Qz::Core
