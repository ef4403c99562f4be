#include "client/ContentFixture.h"
#include "client/session/RecordingSession.h"
#include "game/HardCodedProtoIDs.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

TEST(ScoreboardsTest, AskTheServerOnlyForWhatTheyLack) {
    ManualClock clock;
    const auto server = New<Testing::RecordingSession>();
    const auto content = CompileContent("{}");
    const auto boards = New<ScoreboardsClient>(clock, *content, server);
    server->scoreboard = ScoreboardResponse::FromJson(JsonValue::Parse(R"({
        "board": [{"id": "a", "rank": 1, "score": 5, "frame_key": 3}, {"id": "b"}], "entry": {"id": "me", "rank": 9, "score": 1}})"));
    const std::vector<ScoreboardEntry> rows = boards->GetIndividualScoreboard({"chips", 10}).Result();
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].FrameKey, 3);
    EXPECT_EQ(rows[1].Id, "me");
    EXPECT_EQ(rows[1].PortraitKey, Sim::Proto::HardCodedProtoIDs::DefaultPortraitKey);

    const auto ask = [&](ScoreboardRequest request) { (void)boards->GetIndividualScoreboard(std::move(request)); };
    ask({"chips", 5, "me"});
    EXPECT_THAT(server->received, ElementsAre("chips 10"));
    ask({"chips", 5, "you"});
    ask({"chips", 20});
    clock.Advance(TimeSpan::FromMinutes(1));
    ask({"chips", 3});
    boards->InvalidateCachedScoreboard("chips");
    ask({"chips", 2});
    EXPECT_THAT(server->received, ElementsAre("chips 10", "chips 5", "chips 20", "chips 3", "chips 2"));
    EXPECT_THROW(ScoreboardResponse::FromJson(JsonValue::Parse(R"({"board": [{"id": "a", "rank": 1}]})")),
                 InvalidOperationException);
}

} // namespace
} // namespace Brackwen::Client
