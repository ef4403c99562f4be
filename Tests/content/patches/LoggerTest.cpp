#include "content/patches/Logger.h"

#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"

#include <gtest/gtest.h>

namespace DCC::Shared::Logger {
namespace {

TEST(Logger, WrapsMessagesInColorTags) {
    const auto buffer = Qz::New<Qz::Utils::BufferedChannelLogger>();
    const auto before = std::exchange(Qz::Core::QzLogger::DefaultLogger, buffer);
    Log("{0} as it is");
    Log("b", ELogColor::Cyan);
    Log("c", ELogColor::Red);
    Log("d", ELogColor{9});
    Qz::Core::QzLogger::DefaultLogger = before;

    std::string lines;
    buffer->Foreach(
        [&](const auto& entry) { lines += Qz::Format("{0} {1} {2}\n", entry.Category, entry.Level, entry.Message); });
    EXPECT_EQ(lines, "DCC Normal <color=white>DCC: {0} as it is</color>\n"
                     "DCC Normal <color=cyan>DCC: b</color>\n"
                     "DCC Error <color=red>DCC: c</color>\n"
                     "DCC Normal <color=white>DCC: d</color>\n");
}

} // namespace
} // namespace DCC::Shared::Logger
