#include "core/logging/SystemConsoleLogger.h"

#include <cstdio>

namespace Qz::Utils {

void SystemConsoleLogger::Log(std::string_view channel, LoggingLevel level, std::string_view message) {
    if (!Accepts(Level, level)) return;
    const std::string line =
        Format("{0} {1} {2}\n", Prefix, ChannelLoggerHelpers::FormatWithThreadID(channel, level, message), Suffix);
    FILE* stream = level == LoggingLevel::Error && ErrorsToStdErr ? stderr : stdout;
    std::fwrite(line.data(), 1, line.size(), stream); // a single write, because other threads write, too
    std::fflush(stream);
}

void SystemConsoleLogger::Log(std::string_view channel, LoggingLevel level, std::string_view format,
                              TextArguments args) {
    if (Accepts(Level, level)) Log(channel, level, FormatOrRawWith(InvariantCulture(), format, args));
}

} // namespace Qz::Utils
