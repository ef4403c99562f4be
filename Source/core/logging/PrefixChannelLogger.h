#pragma once
// Forwards messages to another logger, with a prefix that shows their origin.
//
//     auto logger = New<PrefixChannelLogger>(QzLogger::DefaultLogger, "OFFLINE REMOTE SIM: ");
#include "core/logging/ChannelLogger.h"

namespace Qz::Utils {

class PrefixChannelLogger final : public Object, public IChannelLogger {
public:
    PrefixChannelLogger(Ref<IChannelLogger> logger, std::string prefix)
        : Logger(std::move(logger)), _prefix(std::move(prefix)) {}

    void Log(std::string_view channel, LoggingLevel level, std::string_view message) override {
        Logger->Log(channel, level, _prefix + std::string(message));
    }
    void Log(std::string_view channel, LoggingLevel level, std::string_view format, TextArguments args) override {
        Logger->Log(channel, level, _prefix + std::string(format), args);
    }

    Ref<IChannelLogger> Logger;

private:
    const std::string _prefix;
};

} // namespace Qz::Utils
