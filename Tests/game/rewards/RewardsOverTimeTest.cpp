// Tests the rewards for returning players with the game's own content.
#include "game/MetaWorld.h"
#include "game/loot/LootEvents.h"
#include "game/loyalty/Loyalty.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/powerups/PowerupMultipliers.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/FreePortal.h"
#include "game/rewards/OneTimeRewards.h"
#include "game/rewards/RewardedVideo.h"
#include "game/rewards/TimeBonus.h"
#include "game/store/IAPPersistence.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct RewardsOverTimeTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    Ref<MetaSimulation> sim = world.NewPlayer(7);

    RewardsOverTimeTest() {
        world.player->SetSim(sim);
        Wait(TimeSpan());
    }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
    // Saves and reloads the player, as the server does, and executes the command. Returns false if the command is
    // refused.
    bool Do(const Ref<ISimCommand>& command) {
        world.store->Drop(MetaSimulation::PID());
        world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        const std::string state = world.store->RetrievePersistencyData();
        world.store->EjectPersistencyRecord();
        world.store->SetPersistencyData(state, true);
        sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
        world.player->SetSim(sim);
        if (!world.HandlerOf(*command)->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton()))
            return false;
        world.Handle(command);
        return true;
    }
    int32_t Amount(int32_t id) const { return sim->Resources()->At(id)->Current(); }
    // Returns the chips and diamonds that the command granted, such as "600+0", or "refused".
    std::string Gain(const Ref<ISimCommand>& command) {
        const int32_t chips = Amount(IDs::Resources::Chips), diamonds = Amount(IDs::Resources::Diamonds);
        if (!Do(command)) return "refused";
        return Format("{0}+{1}", Amount(IDs::Resources::Chips) - chips, Amount(IDs::Resources::Diamonds) - diamonds);
    }
};

TEST_F(RewardsOverTimeTest, TheDailyRewardGrowsWithTheStreak) {
    EXPECT_EQ(Gain(New<ClaimDailyRewardCmd>()), "refused"); // daily rewards aren't enabled yet
    EXPECT_TRUE(Do(New<EnableDailyRewardsCmd>()));
    EXPECT_FALSE(Do(New<EnableDailyRewardsCmd>()));
    const auto report = sim->DailyRewards()->GetCollectReport();
    ASSERT_EQ(report.Awards.size(), 2u);
    EXPECT_EQ(report.Awards[0].Amount, 2000);
    EXPECT_EQ(report.StreakBonusRef->BonusMultiplier, 1);

    const TimeSpan day = TimeSpan::FromDays(1);
    const struct {
        TimeSpan wait;
        const char* gain;
        int32_t streak;
    } cases[] = {{TimeSpan(), "2000+10", 0},  {day, "refused", 0},
                 {TimeSpan{1}, "2500+10", 1}, {day + TimeSpan::FromHours(9), "3000+10", 2},
                 {day + day, "2000+10", 0},   {day + TimeSpan{1}, "2500+10", 1}};
    for (const auto& each : cases) {
        Wait(each.wait);
        EXPECT_EQ(Gain(New<ClaimDailyRewardCmd>()), each.gain);
        EXPECT_EQ(sim->DailyRewards()->NumConsecutiveCollections, each.streak);
    }
    EXPECT_TRUE(sim->DailyRewards()->GetCollectReport().Awards.empty());
    sim->DailyRewards()->NumConsecutiveCollections = 50;
    Wait(day + TimeSpan{1});
    EXPECT_EQ(Gain(New<ClaimDailyRewardCmd>()), "4000+10"); // longer streaks keep the largest bonus
}

TEST_F(RewardsOverTimeTest, TheTimeBonusComesBackAfterItsCooldown) {
    EXPECT_EQ(Gain(New<ClaimTimeBonusCmd>()), "600+0");
    EXPECT_TRUE(sim->HasClaimedTimeBonus);
    EXPECT_EQ(sim->TimeBonus()->LootGranted.at(0).Amount, 600);
    Wait(TimeSpan::FromHours(2));
    EXPECT_EQ(Gain(New<ClaimTimeBonusCmd>()), "refused");
    Wait(TimeSpan{1});
    EXPECT_EQ(Gain(New<ClaimTimeBonusCmd>()), "600+0");
    EXPECT_FALSE(Do(New<DEBUG_ResetClaimBonusTimerCmd>())); // refused outside debug environments
    sim->Process([&] { DEBUG_ResetClaimBonusTimerCmd().Apply(*sim); });
    EXPECT_EQ(Gain(New<ClaimTimeBonusCmd>()), "600+0");
}

TEST_F(RewardsOverTimeTest, RewardedVideoLimitAndRewardDependOnPurchases) {
    const auto watch = [&] { return Gain(New<AdMonetizationRewardedVideoClaimCmd>()); };
    EXPECT_EQ(watch(), "refused"); // the first session has no videos
    sim->TotalSessionsPlayed = 2;
    for (const char* gain : {"0+2", "0+2", "0+2", "refused"}) EXPECT_EQ(watch(), gain);
    Wait(TimeSpan::FromHours(4) + TimeSpan{1});
    // Checking for a reward doesn't use up a video.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(sim->AdMonetizationRewardedVideo()->ReadyToCollect());
    for (const char* gain : {"0+2", "0+2"}) EXPECT_EQ(watch(), gain);
    sim->IAPPersistence()->AddVerifiedTransaction({.IAP = "pack"});
    sim->IAPPersistence()->RemoveVerifiedTransaction("pack", true, false);
    EXPECT_EQ(watch(), "0+3");
    EXPECT_EQ(watch(), "refused");
    Wait(TimeSpan::FromHours(4) + TimeSpan{1});
    EXPECT_EQ(watch(), "0+3");
    sim->Process([&] { DEBUG_AdMonetizationRewardedVideoTimerResetCmd().Apply(*sim); });
    EXPECT_EQ(watch(), "0+3");
}

TEST_F(RewardsOverTimeTest, LoginAndNotificationRewardsAreGrantedOnce) {
    EXPECT_EQ(Gain(New<ClaimFacebookLoginRewardCmd>()), "3000+10");
    EXPECT_EQ(Gain(New<ClaimFacebookLoginRewardCmd>()), "refused");
    // The command draws the same number of random numbers whether the player accepts or declines.
    const int64_t before = sim->Random()->PeekCurrent();
    EXPECT_EQ(Gain(New<ClaimNotificationRewardCmd>(false)), "0+0");
    const int64_t declined = sim->Random()->PeekCurrent();
    EXPECT_NE(declined, before);
    EXPECT_EQ(Gain(New<ClaimNotificationRewardCmd>(true)), "refused");
    sim = world.NewPlayer(7);
    Gain(New<ClaimFacebookLoginRewardCmd>());
    EXPECT_EQ(Gain(New<ClaimNotificationRewardCmd>(true)), "0+5");
    EXPECT_EQ(sim->Random()->PeekCurrent(), declined);
}

TEST_F(RewardsOverTimeTest, PlayerWithoutTokensGetsOneAfterACountdown) {
    const auto start = [&] { sim->Process([&] { sim->FreePortal()->StartSession(); }); };
    const auto tokens = [&] { return Amount(IDs::Resources::Vouchers); };
    start();
    Wait(TimeSpan::FromMinutes(5));
    start(); // the countdown continues
    EXPECT_EQ(sim->FreePortal()->TimeRemaining(), TimeSpan::FromMinutes(10));
    EXPECT_EQ(tokens(), 0);
    Wait(TimeSpan::FromMinutes(10));
    EXPECT_EQ(tokens(), 1);
    start();
    EXPECT_EQ(tokens(), 1);
    sim->Resources()->At(IDs::Resources::Vouchers)->Spend(1);
    start(); // restarting the game grants no token
    EXPECT_EQ(tokens(), 0);
    Wait(TimeSpan::FromHours(2));
    EXPECT_EQ(sim->FreePortal()->TimeRemaining(), TimeSpan());
    start();
    EXPECT_EQ(tokens(), 1);
}

TEST_F(RewardsOverTimeTest, LoyaltyPointsComeInIntervalsAndUpToADailyLimit) {
    for (int i = 0; i < 12; ++i) {
        EXPECT_TRUE(Do(New<GrantScheduledLPCmd>(true)));
        EXPECT_FALSE(Do(New<GrantScheduledLPCmd>(true)));
        Wait(TimeSpan::FromMinutes(10));
    }
    EXPECT_FALSE(Do(New<GrantScheduledLPCmd>(true)));
    EXPECT_EQ(Amount(IDs::Resources::LP), 60);
    EXPECT_TRUE(Do(New<GrantScheduledLPCmd>(false))) << "the first grant after signing in must ignore the daily limit";
    EXPECT_FALSE(Do(New<GrantScheduledLPCmd>(false)));
    EXPECT_EQ(GameContent<ProtoVIP>("belwick")->BelwickTiers.at(2)->Tier, 3);

    const CorvathVIPConfigView tiers(JsonValue::Parse(
        R"({"Config": {"Display": [{}], "TierEntries": [{"Tier": 2, "TierUpAmount": 1.5, "IsHosted": true}]}})"));
    ASSERT_EQ(tiers.TierEntries.size(), 1u);
    EXPECT_TRUE(tiers.TierEntries[0].IsHosted && tiers.TierEntries[0].TierUpAmount == 1.5);
    const CorvathVIPCurrentStatusView status(
        JsonValue::Parse(R"({"Tier": 2, "StartTime": "2021-03-04T00:00:00Z", "EndTime": "soon", "CurrentAmount": 7})"));
    EXPECT_EQ(status.StartTime, DateTime({2021, 3, 4}));
    EXPECT_EQ(status.EndTime, DateTime());
}

TEST_F(RewardsOverTimeTest, CalculatesTheTimeUntilNotifications) {
    sim->InitialSessionDate = sim->Now().ToDateTime();
    Wait(TimeSpan::FromHours(1));
    EXPECT_EQ(sim->TimeTillNextNewPlayerNotification(24), TimeSpan::FromHours(23));
    EXPECT_EQ(sim->TimeTillNextDaubHintExpireNotification(), SimTimeSpan::MaxValue);
    EXPECT_FALSE(sim->DaubHintAboutToExpire(60));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
