#include "client/boot/EngineErrorLogger.h"

#include <iostream>

namespace Brackwen::Client {

void EngineErrorLogger::Log(std::string_view channel, LoggingLevel level, std::string_view message) {
    if (CrashReporter) CrashReporter->Log(Format("[{0}] [{1}] {2}", channel, level, message));
    Logger->Log(channel, level, message);
    if (!ReachesConsole(level)) return;
    (level == LoggingLevel::Error ? std::cerr : std::cout)
        << Utils::ChannelLoggerHelpers::FormatStandard(channel, level, message) << std::endl;
}

void EngineErrorLogger::Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) {
    Log(channel, level, TryFormatWith(InvariantCulture(), format, args).value_or(std::string(format)));
}

} // namespace Brackwen::Client
