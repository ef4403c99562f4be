#include "core/logging/ChannelLogger.h"

#include "runtime/time/SystemClock.h"

#include <atomic>

namespace Qz::Utils {

namespace {

// Threads are numbered in the order of their first messages.
int32_t ThreadNumber() noexcept {
    static std::atomic<int32_t> sCount = 0;
    thread_local const int32_t tNumber = ++sCount;
    return tNumber;
}

} // namespace

DateTime LocalNow() { return SystemClock::Now().ToLocalTime(); }

namespace ChannelLoggerHelpers {

std::string FormatStandard(std::string_view channel, LoggingLevel level, std::string_view message) {
    return Format("{0} {1} {2}", channel, LoggerHelper::ShortString(level), message);
}

std::string FormatWithThreadID(std::string_view channel, LoggingLevel level, std::string_view message) {
    return Format("[{0}] {1}", ThreadNumber(), FormatStandard(channel, level, message));
}

std::string FormatWithThreadIDAndTime(std::string_view channel, LoggingLevel level, std::string_view message) {
    return Format("{0:N0} {1}", LocalNow().Ticks(), FormatWithThreadID(channel, level, message));
}

} // namespace ChannelLoggerHelpers

} // namespace Qz::Utils
