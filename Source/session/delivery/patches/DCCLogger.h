#pragma once
// Logs the steps of a content patch. Times are in milliseconds since the start of the game.
//
//     DCCLogger::LogStart(clock.Elapsed() - start, "Fetching");           // "1250.5 START -- Fetching"
//     DCCLogger::LogTimestamp(clock.Elapsed() - start, "Half of it");     // "1300 -- Half of it"
//     DCCLogger::LogFinish("Fetching");                                   // "FINISH -- Fetching"
#include "content/Names.h"
#include "content/patches/Logger.h"
#include "runtime/text/Format.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Client::DCCLogger {

using DCC::Shared::Logger::ELogColor;

inline void LogStart(TimeSpan sinceStart, std::string_view content, ELogColor color = ELogColor::White) {
    const auto milliseconds = static_cast<float>(sinceStart.TotalMilliseconds());
    DCC::Shared::Logger::Log(Format("{0} START -- {1}", milliseconds, content), color);
}

inline void LogFinish(std::string_view content, ELogColor color = ELogColor::White) {
    DCC::Shared::Logger::Log(Format("FINISH -- {0}", content), color);
}

inline void LogTimestamp(TimeSpan sinceStart, std::string_view content) {
    const auto milliseconds = static_cast<float>(sinceStart.TotalMilliseconds());
    DCC::Shared::Logger::Log(Format("{0} -- {1}", milliseconds, content));
}

} // namespace Brackwen::Client::DCCLogger
