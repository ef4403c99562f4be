#pragma once
// Receives all log messages of the client. Forwards them to another logger and to the crash reporter, and prints the
// important ones to the console.
//
//     QzLogger::DefaultLogger = New<EngineErrorLogger>(buffer, LoggingLevel::Normal);
#include "content/Names.h"
#include "core/logging/ChannelLogger.h"
#include "screens/ClientReports.h"

namespace Brackwen::Client {

class EngineErrorLogger final : public Object, public Utils::IChannelLogger {
public:
    using LoggingLevel = Utils::LoggingLevel;
    using TextArguments = Qz::TextArguments;

    EngineErrorLogger(Ref<IChannelLogger> logger, LoggingLevel normalLevel)
        : Logger(std::move(logger)), LogNormalLevel(normalLevel) {}

    void Log(std::string_view channel, LoggingLevel level, std::string_view message) override;
    void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override;

    const Ref<IChannelLogger> Logger;
    const LoggingLevel LogNormalLevel; // log level of the console; warnings and errors are always printed
    Ref<ICrashReporter> CrashReporter; // null until a client has started, or if the device has none

private:
    bool ReachesConsole(LoggingLevel level) const {
        return level == LoggingLevel::Error || level == LoggingLevel::Warning || level <= LogNormalLevel;
    }
};

} // namespace Brackwen::Client
