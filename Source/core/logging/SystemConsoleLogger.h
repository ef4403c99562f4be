#pragma once
// Writes each message to the console as a line: "[1] Hud E Lost" between the prefix and the suffix.
//
//     auto console = New<SystemConsoleLogger>(LoggingLevel::Warning, true);
//     console->Suffix = "\x15";                             // marks the end of a message for other programs
#include "core/logging/ChannelLogger.h"

namespace Qz::Utils {

class SystemConsoleLogger : public Object, public IChannelLogger {
public:
    explicit SystemConsoleLogger(LoggingLevel level_ = LoggingLevel::Normal, bool errorsToStdErr_ = true)
        : Level(level_), ErrorsToStdErr(errorsToStdErr_) {}

    void Log(std::string_view channel, LoggingLevel level, std::string_view message) override;
    void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override;

    std::string Prefix;
    std::string Suffix;
    LoggingLevel Level;
    bool ErrorsToStdErr; // writes messages of level Error to stderr
};

} // namespace Qz::Utils
