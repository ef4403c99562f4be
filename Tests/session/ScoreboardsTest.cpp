#include "SharedManualClock.h"
#include "client/fixtures/ContentFixture.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "game/HardCodedProtoIDs.h"
#include "session/SocialPlayerManager.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct ScoreboardsTest : testing::Test {
    const Ref<SharedManualClock> sharedClock = New<SharedManualClock>();
    ManualClock& clock = *sharedClock;
    const Ref<Testing::RecordingSession> server = New<Testing::RecordingSession>();
    const Ref<IProtoResolver> content = CompileContent("{}");
    const Ref<DirectEventDispatcher> presentation = New<DirectEventDispatcher>();
    const Ref<MetaSessionProvider> sessions = New<MetaSessionProvider>(presentation, true);

    ScoreboardsTest() { PublishGlobal(presentation, MetaSessionCreated{server}); }
};

TEST_F(ScoreboardsTest, RequestOnlyEntriesThatArentCached) {
    const auto boards = New<ScoreboardsClient>(sharedClock, content, sessions);
    server->scoreboard = ScoreboardResponse::FromJson(JsonValue::Parse(R"({
        "board": [{"id": "a", "rank": 1, "score": 5000000000, "frame_key": 3}, {"id": "b"}], "entry": {"id": "me", "rank": 9, "score": 1}})"));
    const std::vector<ScoreboardEntry> rows = boards->GetIndividualScoreboard({"chips", 10}).Result();
    ASSERT_EQ(rows.size(), 2);
    EXPECT_EQ(rows[0].FrameKey, 3);
    EXPECT_EQ(rows[0].Score, INT32_MAX);
    EXPECT_EQ(rows[1].Id, "me");
    EXPECT_EQ(rows[1].PortraitKey, HardCodedProtoIDs::DefaultPortraitKey);

    const auto ask = [&](ScoreboardRequest request) { (void)boards->GetIndividualScoreboard(std::move(request)); };
    ask({"chips", 5, "me"});
    EXPECT_THAT(server->received, ElementsAre("chips 10"));
    ask({"chips", 5, "you"});
    ask({"chips", 20});
    clock.Advance(TimeSpan::FromMinutes(1));
    ask({"chips", 3});
    boards->InvalidateCachedScoreboard("chips");
    ask({"chips", 2});
    ask({"chips"}); // no limit: requests all entries
    ask({"chips", 50});
    EXPECT_THAT(server->received, ElementsAre("chips 10", "chips 5", "chips 20", "chips 3", "chips 2", "chips -1"));
    EXPECT_THROW(ScoreboardResponse::FromJson(JsonValue::Parse(R"({"board": [{"id": "a", "rank": 1}]})")),
                 InvalidOperationException);
}

TEST_F(ScoreboardsTest, AllPhonesShowTheSameBots) {
    const auto describeBot = [this](int64_t id, const char* name) {
        const auto players = New<SocialPlayerManager>(sharedClock, GameContent(), sessions);
        const auto bot = players->FindRival(id, name).Result();
        EXPECT_EQ(players->FindProfile(id).Result(), bot) << "FindProfile() must return the same bot as FindRival()";
        return std::tuple(bot->Name, bot->Level, bot->PortraitKey, bot->FacebookPortraitUrl, bot->PreTitle);
    };
    EXPECT_EQ(describeBot(-100, "LuckyLlama"), describeBot(-100, "LuckyLlama"));
    EXPECT_NE(describeBot(-100, "LuckyLlama"), describeBot(-100, "DinoDuke7"));
    EXPECT_EQ(std::get<0>(describeBot(-100, "LuckyLlama")), "LuckyLlama");
}

TEST_F(ScoreboardsTest, ProfilesAreCached) {
    const auto players = New<SocialPlayerManager>(sharedClock, content, sessions);
    EXPECT_EQ(players->GetSocialPlayerProfile(5).Result()->Qzid(), 5);
    EXPECT_FALSE(players->GetSocialPlayerProfile(-9).Result()) << "unknown players mustn't have a profile";
    const auto found = players->GetSocialPlayerProfiles({8, 5, -9}).Result();
    ASSERT_EQ(found.size(), 2);
    EXPECT_EQ(found[0]->Qzid(), 5) << "cached profiles must come first";

    clock.Advance(TimeSpan::FromMinutes(6));
    (void)players->GetSocialPlayerProfile(5, true);
    (void)players->GetSocialPlayerProfile(5);
    (void)players->GetSocialPlayerProfiles({5}, true);
    EXPECT_THAT(server->received, ElementsAre("players 5", "players -9", "players 8 -9", "players 5", "players 5"));

    server->isDown = true;
    EXPECT_THROW(players->GetSocialPlayerProfile(8).Result(), InvalidOperationException);
    EXPECT_EQ(players->FindProfile(8).Result()->Qzid(), 8)
        << "cached profiles must stay available while the server is down";
    EXPECT_FALSE(players->FindProfile(9).Result());
    EXPECT_EQ(players->FindProfiles({5, 8, 9}).Result().size(), 2);
}

} // namespace
} // namespace Brackwen::Client
