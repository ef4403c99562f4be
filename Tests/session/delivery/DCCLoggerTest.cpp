#include "session/delivery/patches/DCCLogger.h"

#include "client/fixtures/ClientFixtures.h"

namespace Brackwen::Client {

TEST(DCCLoggerTest, LogsTheStartAndEndOfAStep) {
    const DeferredClient::Testing::LogWatch log(LoggingLevel::Normal);
    DCCLogger::LogStart(TimeSpan::FromMilliseconds(1250), "Fetching");
    DCCLogger::LogFinish("Fetching");
    EXPECT_THAT(log.Messages(), testing::ElementsAre("<color=white>DCC: 1250 START -- Fetching</color>",
                                                     "<color=white>DCC: FINISH -- Fetching</color>"));
}

} // namespace Brackwen::Client
