#include "game/messages/MOTDManager.h"

#include "game/MetaWorld.h"
#include "game/player/PlayerCommands.h"

namespace Brackwen::Sim::MetaTest {
namespace {

TEST(MOTDTest, ActiveMessagesAreShownAtIntervalsUpToTheirViewLimit) {
    const MetaWorld world(CompileWithAllCommands(R"j({
        "resources": {"stamina": {"soft_limit": 1, "hard_limit": 1}, "gold": {"soft_limit": 1, "hard_limit": 1}},
        "motd_config": {"messages": ["motd_messages.now", "motd_messages.banner", "motd_messages.over", "motd_messages.soon"],
                        "surface_interval_hours": 4},
        "motd_messages": {
            "now": {"start_date": "2021-03-01", "end_date": "2021-03-09", "max_number_views": 2},
            "banner": {"start_date": "2021-03-01", "end_date": "2021-03-09", "is_mini_banner": true,
                       "carousel_prefab": "X"},
            "over": {"start_date": "2021-03-01", "end_date": "2021-03-04"},
            "soon": {"start_date": "2021-03-07", "end_date": "2021-03-09"}}})j"));
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    world.player->SetSim(sim);
    sim->UpdateTo(world.clock.UtcNow());
    const MOTDManager& manager = *sim->MOTDManager();
    ASSERT_EQ(manager.FullMessages().size(), 1u);
    const auto message = manager.FullMessages()[0];
    EXPECT_TRUE(manager.HasFullMessageToDisplay() && manager.IsNewMessage(message));
    world.Handle(New<MOTDMessageSeenCmd>(message));
    world.Handle(New<MOTDUpdateSuppressionTimeCmd>());
    EXPECT_FALSE(manager.HasFullMessageToDisplay()); // messages are hidden for four hours
    ASSERT_EQ(manager.MiniMessages().size(), 1u);
    EXPECT_EQ(manager.MiniMessages()[0]->MiniMOTDViewTemplate, "X");

    const auto isShownAfter = [&](int32_t hours) {
        sim->UpdateTo(world.clock.UtcNow() + TimeSpan::FromHours(hours));
        return manager.HasFullMessageToDisplay();
    };
    EXPECT_TRUE(isShownAfter(4));
    world.Handle(New<MOTDSuppressionStatusChangedCmd>()); // the player chooses to see messages less often
    EXPECT_FALSE(isShownAfter(27));
    EXPECT_TRUE(isShownAfter(28));
    world.Handle(New<MOTDMessageSeenCmd>(message));
    EXPECT_FALSE(isShownAfter(28));
}

TEST(AppReviewTest, KeepsReasonsUntilTheReviewIsClosed) {
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    world.player->SetSim(sim);
    const auto ask = New<SetAppReviewStateCmd>();
    ask->NewAppReviewState = AppReviewState::ShouldShowAppReview;
    ask->ShowAppReviewReason = "jackpot";
    ask->CurrentCardCount = 5;
    for (int32_t i = 0; i < 2; ++i) world.Handle(ask);
    const PlayerAppReview& review = sim->Player()->AppReview;
    EXPECT_THAT(review.Reasons, testing::ElementsAre("jackpot"));
    EXPECT_EQ(sim->Player()->PlayedCardNumberInDay, 5);

    const auto close = New<SetAppReviewStateCmd>();
    close->NewAppReviewState = AppReviewState::ClosedAppReview;
    close->CurrentCardCount = 5;
    close->IncrementCloseCount = true;
    close->CloseCount = 3;
    world.Handle(close);
    EXPECT_TRUE(review.Reasons.empty());
    EXPECT_EQ(review.CloseCount, 3);
    EXPECT_EQ(sim->Player()->PlayedCardNumberInDay, 0);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
