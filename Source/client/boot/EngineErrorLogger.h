#pragma once
// Receives everything that the client logs. Passes it on to another logger and to the crash reports, and prints it on
// the console if it is important enough.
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
    const LoggingLevel LogNormalLevel; // warnings and errors reach the console in any case
    Ref<ICrashReporter> CrashReporter; // set while a client runs, if the device has one

private:
    bool ReachesConsole(LoggingLevel level) const {
        return level == LoggingLevel::Error || level == LoggingLevel::Warning || level <= LogNormalLevel;
    }
};

} // namespace Brackwen::Client
