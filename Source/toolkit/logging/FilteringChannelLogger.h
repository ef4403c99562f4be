#pragma once
// A logger that forwards messages to another logger if they are at least as important as a given level.
//
//     auto quiet = New<FilteringChannelLogger>(logger, LoggingLevel::Warning);
#include "core/logging/ChannelLogger.h"

namespace Qz::Utils {

class FilteringChannelLogger : public Object, public IChannelLogger {
public:
    static constexpr LoggingLevel cDefaultLogLevel = LoggingLevel::Normal;

    explicit FilteringChannelLogger(Ref<IChannelLogger> chainedLogger = {}, LoggingLevel filterLevel = cDefaultLogLevel)
        : ChainedLogger(std::move(chainedLogger)), FilterLevel(filterLevel) {}
    explicit FilteringChannelLogger(LoggingLevel filterLevel) : FilterLevel(filterLevel) {}

    void Log(std::string_view channel, LoggingLevel level, std::string_view message) override {
        if (Accepts(FilterLevel, level) && ChainedLogger) ChainedLogger->Log(channel, level, message);
    }
    void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override {
        if (Accepts(FilterLevel, level) && ChainedLogger) ChainedLogger->Log(channel, level, format, args);
    }

    Ref<IChannelLogger> ChainedLogger; // may be null
    LoggingLevel FilterLevel;
};

} // namespace Qz::Utils
