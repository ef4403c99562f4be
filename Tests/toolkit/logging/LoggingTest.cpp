#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "core/logging/SystemConsoleLogger.h"
#include "toolkit/logging/FilteringChannelLogger.h"
#include "toolkit/logging/TimeStats.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

namespace Qz::Utils {
namespace {

using Core::QzLogger;
using testing::ElementsAre;

std::vector<std::string> Messages(const Ref<BufferedChannelLogger>& logger) {
    std::vector<std::string> messages;
    logger->Foreach([&](const BufferedChannelLogger::Entry& entry) { messages.push_back(entry.Message); });
    return messages;
}

// Records whether it was ever converted to a string.
struct Witness {
    bool* wasConverted;
    std::string ToString() const {
        *wasConverted = true;
        return "asked";
    }
};

TEST(Logging, NamesTheLevels) {
    EXPECT_EQ(LoggerHelper::ShortString(LoggingLevel{9}), "V");
    EXPECT_EQ(LoggerHelper::ShortString(LoggingLevel{-1}), "");
    EXPECT_EQ(LoggerHelper::LongString(LoggingLevel::Warning), "Warning");
    EXPECT_EQ(TextOf(LoggingLevel::None), "None");
}

TEST(BufferedChannelLogger, KeepsTheLastMessages) {
    auto logger = New<BufferedChannelLogger>(LoggingLevel::Normal, 3);
    EXPECT_THAT(Messages(logger), ElementsAre());
    for (const char* message : {"a", "b"}) logger->Log("Test", LoggingLevel::Normal, message);
    EXPECT_THAT(Messages(logger), ElementsAre("a", "b"));
    for (const char* message : {"c", "d"}) logger->Log("Test", LoggingLevel::Normal, message);
    EXPECT_THAT(Messages(logger), ElementsAre("b", "c", "d"));
    std::string reversed;
    logger->ReverseForeach([&](const BufferedChannelLogger::Entry& entry) {
        reversed += entry.Message;
        logger->Log("Test", LoggingLevel::Normal, "meanwhile");
    });
    EXPECT_EQ(reversed, "dcb");
    EXPECT_THROW(New<BufferedChannelLogger>(LoggingLevel::Normal, 0), ArgumentOutOfRangeException);
}

TEST(BufferedChannelLogger, KeepsOnlyMessagesUpToItsLevel) {
    auto logger = New<BufferedChannelLogger>(LoggingLevel::Warning);
    bool wasConverted = false;
    for (int32_t level = 0; level <= 6; ++level)
        LoggerHelper::LogIfNotNull(logger, "Test", LoggingLevel{level}, "{0}", LoggingLevel{level});
    LoggerHelper::LogIfNotNull(logger, "Test", LoggingLevel::Normal, "{0}", Witness{&wasConverted});
    EXPECT_THAT(Messages(logger), ElementsAre("None", "Forced", "Error", "Warning"));
    EXPECT_FALSE(wasConverted);
}

TEST(BufferedChannelLogger, WritesTheNewestFirst) {
    auto logger = New<BufferedChannelLogger>();
    logger->Log("Hud", LoggingLevel::Normal, "old");
    logger->Log("Hud", LoggingLevel::Error, "é {0}");
    const std::string text = logger->GetFullLogText(INT32_MAX);
    EXPECT_THAT(text, testing::MatchesRegex("....-..-.. ..:..:..\\........Z - Error Hud é \\{0\\}\n\n"
                                            "....-..-.. ..:..:..\\........Z - Normal Hud old\n\n"));
    EXPECT_EQ(logger->GetFullLogText(10), text.substr(0, 10));
    EXPECT_EQ(logger->GetFullLogText(0), "");
    const size_t firstLength = text.find("\n\n") + 2;
    // The maximum length is in characters, not in bytes, and é has two bytes.
    EXPECT_EQ(logger->GetFullLogText(static_cast<int32_t>(firstLength)), text.substr(0, firstLength + 1));
}

TEST(BufferedChannelLogger, NotifiesListenersOfEntriesFromAnyThread) {
    auto logger = New<BufferedChannelLogger>(LoggingLevel::Normal, 10);
    std::atomic<int> count = 0;
    const Delegate<void()> handler = [&] { ++count; };
    logger->AddOnWrite(handler);
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([&] {
                for (int k = 0; k < 50; ++k) logger->Log("Test", LoggingLevel::Normal, "x");
                logger->GetFullLogText(100);
            });
    }
    EXPECT_EQ(count, 200);
    logger->RemoveOnWrite(handler);
    logger->Log("Test", LoggingLevel::Normal, "x");
    EXPECT_EQ(count, 200);
}

TEST(FilteringChannelLogger, ForwardsOnlyMessagesUpToItsLevel) {
    auto buffer = New<BufferedChannelLogger>(LoggingLevel::Verbose);
    auto filter = New<FilteringChannelLogger>(buffer, LoggingLevel::Error);
    filter->Log("Test", LoggingLevel::Warning, "no");
    LoggerHelper::LogIfNotNull(filter, "Test", LoggingLevel::Error, "{0}", "yes");
    EXPECT_THAT(Messages(buffer), ElementsAre("yes"));
    New<FilteringChannelLogger>()->Log("Test", LoggingLevel::Error, "nowhere");
}

TEST(SystemConsoleLogger, WritesLinesToItsStreams) {
    auto logger = New<SystemConsoleLogger>();
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    LoggerHelper::LogIfNotNull(logger, "Hud", LoggingLevel::Error, "Lost {0}", 3);
    logger->Prefix = "<";
    logger->Suffix = ">";
    logger->Log("Hud", LoggingLevel::Forced, "{0}");
    logger->Log("Hud", LoggingLevel::Debug, "no");
    logger->ErrorsToStdErr = false;
    logger->Log("Hud", LoggingLevel::Error, "out");
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::MatchesRegex(" \\[[0-9]+\\] Hud E Lost 3 \n"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::MatchesRegex("< \\[[0-9]+\\] Hud F \\{0\\} >\n< \\[[0-9]+\\] Hud E out >\n"));
}

TEST(QzLogger, LogsToTheDefaultLogger) {
    ASSERT_FALSE(QzLogger::DefaultLogger);
    QzLogger::LogError("Test", "nowhere");
    auto buffer = New<BufferedChannelLogger>();
    QzLogger::DefaultLogger = buffer;
    QzLogger::LogWarning("Test", "{0} as it stands");
    QzLogger::LogWarning("Test", "{0} of {1}", 1, 2);
    QzLogger::LogWarning("Test", "{0} of {1}", 1);
    QzLogger::LogVerbose("Test", "no");
    QzLogger::DefaultLogger = {};
    EXPECT_THAT(Messages(buffer), ElementsAre("{0} as it stands", "1 of 2", "{0} of {1}"));
}

TEST(TimeStats, SummarizesOnlyTheLastTimes) {
    TimeStats stats(2);
    stats.LogTime(TimeSpan::FromSeconds(4));
    EXPECT_EQ(stats.Min, TimeSpan::Zero);
    EXPECT_EQ(stats.Max, TimeSpan::FromSeconds(4));
    EXPECT_EQ(stats.Average, TimeSpan::FromSeconds(2));
    EXPECT_EQ(stats.LifeTimeMin, TimeSpan::Zero);
    for (int seconds : {6, 8}) stats.LogTime(TimeSpan::FromSeconds(seconds));
    EXPECT_EQ(stats.Min, TimeSpan::FromSeconds(6));
    EXPECT_EQ(stats.LifeTimeMin, TimeSpan::Zero);
    EXPECT_EQ(stats.LifeTimeMax, TimeSpan::FromSeconds(8));
    EXPECT_THROW(TimeStats(0), ArgumentOutOfRangeException);
}

} // namespace
} // namespace Qz::Utils
