#include "game/MetaWorld.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootPreview.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/BattlePass.h"
#include "game/pass/PassTypes.h"
#include "game/pass/ProtoBattlePass.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/PatchedContent.h"
#include "game/shared/SessionData.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "game/zidor/GameContent.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using Proto::ProtoZidorPass;

// Returns the game's content with an additional season pass that has only three milestones.
const CompileResult& SmallSeason() {
    static const CompileResult sContent = CompileGameContentWith(R"j({"zidor_pass": {"small": {
        "pass_point_resource": "resources.pass_point", "golden_pass_resource": "resources.golden_pass",
        "golden_pass_offer": "tactical_offers.golden_pass",
        "milestones": [{"pass_point": 100}, {"pass_point": 250}, {"pass_point": 500}],
        "bonus_bank": {"tier1_requirement": 100, "percent_per_tier": 10}}},
        "zidor_pass_rewards": {"thousand_chips": {"loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 1000}]}}}})j");
    return sContent;
}

struct PassTest : testing::Test {
    MetaWorld world{SmallSeason().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoZidorPass> pass =
        SmallSeason().root->GetByID<ProtoZidorPass>(ProtoIDGen::FromPath("zidor_pass.small"));

    PassTest() {
        world.player->SetSim(sim);
        RegisterPassViews(*world.views);
    }
    const Ref<Resource>& GetResource(const std::string& resource) const {
        return sim->Resources()->At(ProtoIDGen::FromPath("resources." + resource));
    }
    bool Do(const Ref<ISimCommand>& command) {
        const auto handler = world.HandlerOf(*command);
        if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton())) return false;
        handler->Handle(*command);
        return true;
    }
    // Returns how many chips the claim granted, or -1 if it was refused.
    int32_t GainOf(const Ref<ISimCommand>& claim, const ISharedKey& key, const char* reward) {
        SessionData::ReplaceDocument(*world.store, key.PersistenceID(), std::string(reward));
        const int32_t before = sim->Resources()->Chips()->Current();
        return Do(claim) ? sim->Resources()->Chips()->Current() - before : -1;
    }
};

// Only the store asks the player before a powerup turns off others, so pass rewards mustn't contain such powerups.
TEST_F(PassTest, RewardsContainNoPowerupsThatTurnOffOthers) {
    using Proto::ProtoZidorPassReward;
    const auto gifts =
        SmallSeason().root->GetByID<ProtoCollection<ProtoZidorPassReward>>(ProtoIDGen::FromPath("zidor_pass_rewards"));
    for (const Ref<ProtoZidorPassReward>& gift : *gifts)
        for (const PotentialLoot& loot : PreviewLoot(*gift->Loot, New<LootMetaSimContext>(sim)))
            if (loot.lootType == LootType::GlobalPowerup)
                EXPECT_THAT(SmallSeason().root->GetByID<ProtoGlobalPowerup>(loot.ProtoID)->IncompatiblePowerups,
                            testing::IsEmpty())
                    << gift->ProtoPath();
}

// With such a value, the game would count bonus tiers for ever.
TEST(PassContentTest, NoTierNeedsFewerPointsThanTheOneBefore) {
    EXPECT_THAT(
        CompileGameContentWith(R"({"zidor_pass": {"odd": {"bonus_bank": {"percent_per_tier": -100}}}})").messages,
        testing::HasSubstr("Value for 'percent_per_tier' must be >= 0."));
}

TEST_F(PassTest, BonusTiersFollowTheLastMilestone) {
    const struct {
        int32_t points, milestones, tiers, missing;
    } cases[] = {{0, 0, 0, 100}, {250, 2, 0, 250}, {500, 3, 0, 100}, {710, 3, 2, 121}, {960, 3, 3, 5}};
    for (const auto& each : cases) {
        const ProtoZidorPass::Level level = pass->LevelAt(each.points);
        EXPECT_EQ(level.MileStones, each.milestones) << each.points;
        EXPECT_EQ(level.BonusTiers, each.tiers) << each.points;
        EXPECT_EQ(level.NextLevelGoal, each.missing) << each.points;
    }
    std::vector<int32_t> tiers;
    for (int32_t tier = 0; tier < 8; ++tier) tiers.push_back(pass->BonusBank->BalanceForTier(tier));
    EXPECT_THAT(tiers, testing::ElementsAre(100, 110, 121, 134, 148, 163, 180, 198));

    const auto finite = New<ProtoZidorPass>();
    finite->MileStones = pass->MileStones;
    EXPECT_EQ(finite->LevelAt(100'000).NextLevelGoal, 0);
}

TEST_F(PassTest, ReachedRewardsCanBeClaimedDuringAndAfterTheSeason) {
    const auto milestone = New<ClaimZidorPassMileStoneRewardCmd>();
    const auto bonus = New<ClaimBonusBankRewardCmd>();
    bonus->TierBonusBankIndex = 2;
    const auto claimMilestone = [&](const char* reward) {
        return GainOf(milestone, MetaSharedKeys::ClaimZidorPassMileStone, reward);
    };
    const auto claimBonus = [&] {
        return GainOf(bonus, MetaSharedKeys::ClaimZidorPassBonusBank, "zidor_pass_rewards.thousand_chips");
    };
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), -1);
    EXPECT_FALSE(sim->ZidorPass()->GetTelemetryEventData());

    sim->ZidorPass()->OnActivate(pass, "event_7");
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), -1) << "a claim that names no season must be refused";
    milestone->EventID = bonus->EventID = "event_7";
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), -1)
        << "a milestone must be reached before it can be claimed";
    GetResource("pass_point")->SetStackCount(100);
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), 2000);
    EXPECT_EQ(claimMilestone(""), 0); // the server refused the claim
    GetResource("pass_point")->SetStackCount(960);
    EXPECT_EQ(claimBonus(), -1) << "the bonus bank must require the golden pass";
    milestone->IsGolden = true;
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), -1);
    const auto buyGoldenPass = [&] {
        sim->Process([&] {
            const auto item = New<ShopItem>(
                sim->Shop(), world.content->GetByID<ProtoShopItem>(ProtoIDGen::FromPath("shop_items.golden_pass")));
            item->ApplyPurchaseBenefits({});
            sim->Publish(PurchaseShopItemCompletedEvent{item});
        });
    };
    buyGoldenPass();
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), 2000);
    EXPECT_EQ(claimBonus(), 1210);
    for (const int32_t tier : {3, INT32_MAX}) { // tier 3 isn't full yet
        bonus->TierBonusBankIndex = tier;
        EXPECT_EQ(claimBonus(), -1);
    }
    bonus->TierBonusBankIndex = 2;
    const auto telemetry = sim->ZidorPass()->GetTelemetryEventData();
    EXPECT_EQ(telemetry->CurrentPassLevel, 7);
    EXPECT_EQ(telemetry->NextLevelGoal, 5);
    EXPECT_TRUE(telemetry->IsPremium && telemetry->IsExtraMilestone);
    EXPECT_EQ(sim->ZidorPass()->PassPurchaseQuantity(), 1);

    // After the season, players can still claim the rewards that they reached.
    sim->ZidorPass()->OnDeactivate();
    GetResource("pass_point")->SetStackCount(0);
    GetResource("golden_pass")->SetStackCount(0);
    for (const char* next : {"", "event_8", "event_9"}) { // `event_7` stays the last season with points
        if (*next) sim->ZidorPass()->OnActivate(pass, next);
        EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), 2000) << next;
        EXPECT_EQ(claimBonus(), 1210) << next;
    }
    GetResource("pass_point")->SetStackCount(100);
    sim->ZidorPass()->OnDeactivate();
    EXPECT_EQ(claimMilestone("zidor_pass_rewards.chips_1"), -1)
        << "rewards from two seasons ago must no longer be claimable";
    EXPECT_EQ(sim->ZidorPass()->LastSeason()->EventId, "event_9");

    buyGoldenPass(); // the payment completed after the season ended
    EXPECT_TRUE(sim->ZidorPass()->IsPremiumIn("event_9"));

    sim->ZidorPass()->OnActivate(pass, "event_10"); // a season in which the player reaches no milestone
    for (const char* resource : {"pass_point", "golden_pass"}) GetResource(resource)->SetStackCount(0);
    sim->ZidorPass()->OnDeactivate();
    const int32_t diamonds = GetResource("gold")->Current();
    buyGoldenPass();
    EXPECT_GT(GetResource("gold")->Current(), diamonds);
}

TEST_F(PassTest, PaymentAppliesToTheSeasonInWhichItBegan) {
    const auto event =
        world.content->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.pass_season"));
    const auto begin = [&](const char* season) {
        sim->Process([&] { sim->EventScheduler()->ActivateEvent(event, season, sim->Now() + TimeSpan::FromHours(1)); });
    };
    const auto buy = New<PurchaseShopItemCmd>("shop_items.golden_pass");
    begin("first");
    GetResource("pass_point")->SetStackCount(120);
    begin("second");
    for (const char* season : {"first", "second"}) {
        sim->IAPPersistence()->AddVerifiedTransaction(
            {.IAP = season, .StoreItem = buy->ShopItemID, .OfferName = Format("golden_pass_{0}", season)});
        EXPECT_FALSE(sim->ZidorPass()->IsPremiumIn(season));
        EXPECT_TRUE(sim->TacticalOfferManager()->GetTacticalOffer("golden_pass_second")->HasShopStockRemaining());
        world.Handle(buy);
        EXPECT_TRUE(sim->ZidorPass()->IsPremiumIn(season));

        GetResource("pass_point")->SetStackCount(120);
        sim->Process([&] { sim->EventScheduler()->DeactivateEvent("second"); }); // the season is ended by mistake
        begin("second");
    }
}

// Seasons may overlap in the calendar.
TEST_F(PassTest, EndOfASeasonKeepsAnOverlappingSeasonActive) {
    const auto event =
        world.content->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.pass_season"));
    EventScheduler& events = *sim->EventScheduler();
    sim->Process([&] { events.ActivateEvent(event, "first"); });
    GetResource("pass_point")->SetStackCount(120);
    GetResource("golden_pass")->SetStackCount(1);
    sim->Process([&] { events.ActivateEvent(event, "second"); });
    EXPECT_EQ(sim->ZidorPass()->PassPoints(), 0);
    EXPECT_EQ(sim->ZidorPass()->SeasonOf("first")->PassPoints, 120)
        << "the first season's points must be kept, so that its rewards can be claimed";
    EXPECT_TRUE(sim->ZidorPass()->IsPremiumIn("first"));
    sim->Process([&] { events.DeactivateEvent("first"); });
    EXPECT_EQ(sim->ZidorPass()->EventId(), "second");
    EXPECT_TRUE(sim->ZidorPass()->Activated());
    sim->Process([&] { events.DeactivateEvent("second"); });
    EXPECT_FALSE(sim->ZidorPass()->Activated());
}

// The first patch gives the season a different pass, and the second patch removes the season.
TEST_F(PassTest, ContentUpdatesKeepPointsAndGoldenPass) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(SmallSeason().root);
    const MetaWorld updated{content};
    const Ref<MetaSimulation> player = updated.NewPlayer(7);
    player->UpdateTo(updated.clock.UtcNow());
    const auto update = [&](std::string_view patch, const char* gone) {
        const Ref<ProtoDataRoot> next = WithPatch(content->LoadedData(), patch);
        next->RemoveProto(ProtoIDGen::FromPath(gone));
        content->SetLoadedData(next);
        player->Process([&] { player->EventScheduler()->StartSession(); });
    };
    player->Process([&] {
        player->EventScheduler()->ActivateEvent(
            content->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.pass_season")), "may");
    });
    player->Resources()->At(ProtoIDGen::FromPath("resources.pass_point"))->SetStackCount(120);
    player->Resources()->At(ProtoIDGen::FromPath("resources.golden_pass"))->SetStackCount(1);
    const ZidorPassMetaData& season = *player->ZidorPass();
    const auto isOnSale = [&] {
        return player->TacticalOfferManager()->GetActiveTacticalOffer("golden_pass") != nullptr;
    };

    update(R"j({"scheduled_events": {"pass_season": {"on_activated_effects": [
        {"type": "ActivateZidorPass", "proto": "zidor_pass.small"}]}}})j",
           "zidor_pass.spring");
    ASSERT_TRUE(season.Activated());
    EXPECT_EQ(season.ActivePass()->ProtoName(), "small");
    EXPECT_EQ(season.PassPoints(), 120);
    EXPECT_TRUE(season.IsPremium() && isOnSale());

    update("{}", "scheduled_events.pass_season");
    EXPECT_FALSE(season.Activated() || isOnSale());
    ASSERT_TRUE(season.SeasonOf("may")) << "a removed season must be kept, so that its rewards can be claimed";
    EXPECT_EQ(season.SeasonOf("may")->PassPoints, 120);
    EXPECT_TRUE(season.IsPremiumIn("may"));
}

TEST_F(PassTest, EventBarRepeatsItsLastReward) {
    static const CompileResult sContent = CompileGameContentWith(R"j({
        "scheduled_events": {"party": {"hud_data": "event_hud_data.party"}}, "event_hud_data": {"party": {"infinite_bar": {"entries": [
            {"resource_cap": 10, "loot": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 100}]}},
            {"resource_cap": 20, "loot": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 300}]}}]}}}})j");
    ASSERT_EQ(sContent.messages, "");
    const MetaWorld party(sContent.root);
    const Ref<MetaSimulation> guest = party.NewPlayer(7);
    party.player->SetSim(guest);
    const auto event = sContent.root->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.party"));
    const Ref<Resource> energy = guest->Resources()->At(IDs::Resources::EventBarEnergy);
    energy->SetStackCount(59);
    guest->Process([&] { guest->EventScheduler()->ActivateEvent(event, "first"); });
    std::vector<int32_t> gains;
    for (int i = 0; i < 4; ++i) {
        const int32_t before = guest->Resources()->Chips()->Current();
        party.Handle(New<AwardBattlePassEntryCmd>(event));
        gains.push_back(guest->Resources()->Chips()->Current() - before);
    }
    EXPECT_THAT(gains, testing::ElementsAre(100, 300, 300, 0));
    EXPECT_EQ(energy->Current(), 9);
    guest->BattlePassManager()->SetIndex(event, -5); // an invalid index that stored data may contain
    EXPECT_EQ(guest->BattlePassManager()->NextEntry(event)->ResourceCap, 10);

    guest->BattlePassManager()->SetIndex(event, 1);
    guest->Process([&] { guest->EventScheduler()->ActivateEvent(event, "second"); });
    EXPECT_EQ(guest->BattlePassManager()->GetIndex(event), 0) << "a new event must restart the bar";
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
