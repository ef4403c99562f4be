#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootPreview.h"
#include "game/player/PortraitItems.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/StickerCollections.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

struct AdventuresTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    AdventureManager& manager = *sim->AdventureManager();
    const Ref<ProtoAdventurePoint> protoLondon = GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1");
    const Ref<Adventure> tour = manager.GetAdventures().at(0);
    const Ref<AdventurePoint> london = tour->AllPoints().at(0), paris = tour->AllPoints().at(1);

    AdventuresTest() { world.player->SetSim(sim); }
    void Do(const std::function<void()>& work) { sim->Process(work); }
    int32_t AmountOf(int32_t resource) { return sim->Resources()->At(resource)->Current(); }
};

TEST_F(AdventuresTest, AutomaticAdventuresStartSilentlyForNewPlayers) {
    EXPECT_EQ(tour->State(), AdventureState::ActiveUnlocked);
    EXPECT_TRUE(tour->IsPersistent());
    EXPECT_EQ(london->State(), PointState::Unlocked);
    EXPECT_TRUE(london->HasPlayerSeenActivate && london->HasPlayerSeenUnlock);
    EXPECT_EQ(paris->State(), PointState::Locked);
    EXPECT_TRUE(paris->HasPlayerSeenActivate && !paris->HasPlayerSeenUnlock);
    EXPECT_EQ(manager.LatestCampaignAdventurePoint(), london);
    EXPECT_EQ(tour->GetLatestCasinoIndex(), 0);
    EXPECT_EQ(manager.GetCasinoUnlockCount(), 1);
}

TEST_F(AdventuresTest, CompletingTheLastPointPaysAndCompletesTheAdventure) {
    const int32_t chips = AmountOf(IDs::Resources::Chips), diamonds = AmountOf(IDs::Resources::Diamonds);
    Do([&] { london->Complete(true); });
    EXPECT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + 10);
    EXPECT_EQ(london->CompletionCount(), 3);
    EXPECT_FALSE(tour->IsCompleted());
    EXPECT_FALSE(manager.LatestCampaignAdventurePoint());

    Do([&] { paris->Complete(true); });
    EXPECT_EQ(AmountOf(IDs::Resources::Chips), chips + 5000);
    EXPECT_TRUE(tour->IsCompleted() && tour->RewardsClaimed);
    EXPECT_TRUE(manager.IsAdventureCompleted(tour->Proto()));
    EXPECT_EQ(tour->CompletedPointsCount(), 0);
    EXPECT_EQ(manager.AdventurePointCompletionCount(protoLondon), 1);

    Do([&] { london->Complete(true); }); // refused: London is already complete
    EXPECT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + 10);

    manager.RemoveAdventure(tour);
    EXPECT_TRUE(manager.IsAdventureCompleted(GameContent<ProtoAdventure>("adventures.campaign_01")));
    Do([&] { manager.AddPersistentAdventure(GameContent<ProtoAdventure>("adventures.campaign_01")); });
    Do([&] { manager.GetAdventures()[0]->AllPoints()[0]->Complete(false); });
    EXPECT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + 12); // a repeated completion pays less
}

TEST_F(AdventuresTest, PointsOpenWhenTheirConditionIsMet) {
    Do([&] { sim->Player()->SetLevel(3); });
    EXPECT_EQ(paris->State(), PointState::Unlocked);
    EXPECT_EQ(manager.LatestCampaignAdventurePoint(), paris);
}

TEST_F(AdventuresTest, ACompletedCollectionBringsAStar) {
    std::vector<std::string> events;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const StarsIncreasedQuest& event) {
        events.emplace_back(event.ZidorRoom->ProtoName());
    });
    const auto complete = [&](const char* collection) {
        Do([&] { sim->Publish(StickerCollectionCompletedEvent{GameContent<ProtoStickerCollection>(collection)}); });
        return london->Stars;
    };
    const Ref<ProtoZidorRoom> kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
    EXPECT_THAT(london->GetUnlockedRooms(), Not(Contains(kitchen)));
    EXPECT_EQ(complete("sticker_collections.london_2"), 0); // no star yet: london_1 must be completed first
    EXPECT_EQ(complete("sticker_collections.london_1"), 1);
    EXPECT_THAT(london->LatestUnseenRoomUnlocks(), ElementsAre(kitchen)); // the other rooms were open from the start
    london->UpdateRoomSeenStates(kitchen, true, false, false, false);
    EXPECT_THAT(london->LatestUnseenRoomUnlocks(), IsEmpty());
    EXPECT_EQ(complete("sticker_collections.london_2"), 2);
    EXPECT_EQ(complete("sticker_collections.london_2"), 2); // London already has all its stars
    EXPECT_THAT(events, ElementsAre("london", "kitchen"));
    EXPECT_EQ(manager.GetStarLevelsAcrossAllAdventures().Total, 2);
    EXPECT_EQ(manager.GetStarLevelsAcrossAllAdventures().Max, 6);
}

TEST_F(AdventuresTest, TheTourEndsWithTheLastStar) {
    const int32_t chips = AmountOf(IDs::Resources::Chips), diamonds = AmountOf(IDs::Resources::Diamonds);
    const auto badge =
        New<ClaimFulfillmentQuestCmd>(GameContent<ProtoQuestFulfillment>("quests_fulfillment.globetrotter"));
    const auto ownsBadge = [&] {
        world.Handle(badge);
        return sim->PortraitItems()->OwnsPortraitItem(ProtoIDGen::FromPath("portrait_options.badge_12"));
    };
    const Ref<AdventureQuest> quest = tour->CompletionQuest();
    std::vector<std::pair<int32_t, int32_t>> promised;
    for (const PotentialLoot& loot : PreviewLoot(*quest->Rewards(), quest->Context()))
        promised.emplace_back(loot.ProtoID, loot.LowerRange);
    EXPECT_THAT(promised, ElementsAre(std::pair(IDs::Resources::Diamonds, 10),
                                      std::pair(ProtoIDGen::FromPath("portrait_options.badge_12"), 0),
                                      std::pair(IDs::Resources::Chips, 5000)));
    EXPECT_EQ(quest->GetAdventurePoint(), protoLondon);
    Do([&] { london->SetStars(2); });
    EXPECT_EQ(quest->Progress(), 2);
    EXPECT_EQ(quest->GetAdventurePoint(), paris->Proto());
    Do([&] { paris->SetStars(3); });
    EXPECT_FALSE(tour->IsCompleted() || ownsBadge());
    Do([&] { paris->SetStars(4); });
    EXPECT_TRUE(tour->IsCompleted() && ownsBadge());
    EXPECT_EQ(AmountOf(IDs::Resources::Chips), chips + 5000);
    EXPECT_EQ(AmountOf(IDs::Resources::Diamonds), diamonds + 10);
    EXPECT_EQ(manager.CurrentPoint(), paris);
}

TEST_F(AdventuresTest, CollectionProgressCountsOnlyNeededStickers) {
    const auto collection = GameContent<ProtoStickerCollection>("sticker_collections.london_1");
    sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_tower"))->Credit(5);
    EXPECT_EQ(collection->GetCompletionProgress(sim).Collected, 1);
    EXPECT_EQ(collection->GetCompletionProgress(sim).Required, 3);
    EXPECT_FALSE(london->IsStickerCollectionComplete());
    sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_bus"))->Credit(2);
    EXPECT_TRUE(london->IsStickerCollectionComplete());
}

TEST_F(AdventuresTest, BetsDependOnStarsLevelAndChips) {
    const auto kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
    sim->Resources()->Chips()->SetStackCount(900);
    EXPECT_EQ(london->GetBetAmount(0, kitchen), 100);
    EXPECT_EQ(london->GetBetAmount(1, kitchen), -1);
    EXPECT_EQ(london->NumberOfAvailableMaxBets(2), 4);
    EXPECT_EQ(london->GetNumberOfCardsSafe(4, kitchen), 0); // four cards require a star
    sim->Player()->SetLevel(5);
    EXPECT_EQ(london->GetMaxBetAmount(kitchen), 500);
    EXPECT_EQ(london->GetHighestAffordableBetLevel(1, kitchen), 1);
    EXPECT_EQ(london->GetHighestAffordableBetLevel(2, kitchen), 0);
}

TEST_F(AdventuresTest, ScheduledAdventuresStartAndEndOnTime) {
    const auto proto = GameContent<ProtoAdventure>("adventures.campaign_01");
    Ref<Adventure> visit;
    const auto wait = [&](double hours) {
        world.clock.Advance(TimeSpan::FromHours(hours));
        sim->UpdateTo(sim->CommandTime());
        return visit->State();
    };
    sim->UpdateTo(sim->CommandTime());
    const SimTime now = sim->Now();
    Do([&] {
        visit = manager.AddScheduledAdventure(proto, now + TimeSpan::FromHours(1), now + TimeSpan::FromHours(3));
    });
    EXPECT_EQ(wait(0.5), AdventureState::Inactive);
    EXPECT_EQ(visit->AllPoints()[0]->State(), PointState::Inactive);
    EXPECT_EQ(wait(0.5), AdventureState::ActiveUnlocked);
    const Ref<AdventurePoint> point = visit->AllPoints()[0];
    Do([&] { point->Complete(true); });
    EXPECT_EQ(wait(2), AdventureState::Expired);
    EXPECT_EQ(point->State(), PointState::Locked);
    Do([&] { sim->Publish(FTUEDisabledEvent()); });
    EXPECT_EQ(point->State(), PointState::Locked);
}

TEST_F(AdventuresTest, RepeatedAdventuresKeepStarsAndPowerups) {
    sim->UpdateTo(sim->CommandTime());
    Ref<AdventurePoint> point;
    const auto schedule = [&] {
        Do([&] {
            const auto proto = GameContent<ProtoAdventure>("adventures.campaign_01");
            point = manager.AddScheduledAdventure(proto, TimeSpan::FromHours(1))->AllPoints().at(0);
        });
    };
    schedule();
    const auto room = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
    Do([&] {
        point->SetStars(1);
        point->AddAvailablePowerupsBundle({}, room, 1, false);
    });
    world.clock.Advance(TimeSpan::FromHours(2));
    sim->UpdateTo(sim->CommandTime());
    schedule();
    EXPECT_EQ(point->Stars, 1);
    EXPECT_TRUE(point->ActiveZidorRooms.At(room)->RoomPowerups->HasPowerupsBundle(1, true));
    EXPECT_EQ(manager.GetAdventures().size(), 2u); // the tour and the repeated adventure
    EXPECT_EQ(manager.GetStars(), 1);
    schedule(); // while the previous adventure is still active
    EXPECT_EQ(point->Stars, 1);
    EXPECT_EQ(manager.GetAdventures().size(), 2u);
}

TEST_F(AdventuresTest, ExpiredAdventuresDontStart) {
    sim->UpdateTo(sim->CommandTime());
    Ref<Adventure> past;
    Do([&] {
        past = manager.AddScheduledAdventure(GameContent<ProtoAdventure>("adventures.campaign_01"), sim->Now(),
                                             sim->Now());
    });
    EXPECT_EQ(past->State(), AdventureState::Expired);
}

TEST_F(AdventuresTest, ClaimingNeedsARewardAndDebuggingNeedsAnAdmin) {
    const auto isAllowed = [&](const Ref<ISimCommand>& command) {
        command->ResolveSimInstances(*sim);
        return world.HandlerOf(*command)->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton());
    };
    EXPECT_FALSE(isAllowed(New<ClaimAdventureCmd>(tour)));
    EXPECT_FALSE(isAllowed(New<DEBUG_CompleteAdventureCmd>(tour)));
    EXPECT_TRUE(isAllowed(New<SeenAdventurePointUnlockCmd>(paris)));
    EXPECT_THROW(isAllowed(New<SeenAdventurePointUnlockCmd>()), InvalidOperationException);

    sim->IsProcessingAdminInteraction = true;
    world.Handle(New<DEBUG_CompleteAdventureCmd>(tour));
    EXPECT_TRUE(tour->IsCompleted() && paris->State() == PointState::Complete);
    EXPECT_FALSE(isAllowed(New<ClaimAdventureCmd>(tour))); // the reward was paid when the adventure was completed
}

constexpr std::string_view cSmallWorld = R"j({
    "resources": {"stamina": {"soft_limit": 9, "hard_limit": 9}, "gold": {"soft_limit": 9, "hard_limit": 9}},
    "quality": {"rare": {"friendly_name": "^Rare^", "friendly_description": "^Rare^"}}, "stickers": {"tower": {"quality": "quality.rare", "resource": "resources.gold"}},
    "sticker_collections": {"towers": {"friendly_name": "Towers", "stickers": [{"sticker_proto": "stickers.tower"}],
                                       "loot": {"roll_strategy": "SelectAll"}}},
    "adventures": {"trip": {"activate_on_start": true, "points": [POINTS]}},
    "adventure_points": {"x": {"locked_template": "L", "level_templates": ["T"],
                               "rank_data": [{"rank_up_collection": "sticker_collections.towers"}]},
                         "y": {"_import_": "adventure_points.x"}, "z": {"_import_": "adventure_points.x"}}
})j";

// Returns versions "a" and "b" of the small world's content. Version "a" is the default.
Ref<ProtoDataStore_Multi> TwoVersions(std::string_view pointsBefore, std::string_view pointsAfter) {
    const auto versions = New<ProtoDataStore_Multi>();
    for (const auto& [name, points] : {std::pair("a", pointsBefore), {"b", pointsAfter}}) {
        std::string content(cSmallWorld);
        versions->Add(name, "", Compile(content.replace(content.find("POINTS]"), 7, points)));
    }
    versions->SetDefault("a", "");
    return versions;
}

TEST(AdventuresContent, AddsNewQuestsToExistingAdventures) {
    static constexpr const char *cOpen = R"("adventure_points.x"], "complete_requirements": {"exp": false})",
                                *cQuest = R"("adventure_points.x"], "complete_requirements": {"exp": false},
        "rewards": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 3, "max_amount": 3}]}}},
        "quests_adventures": {"trip": {"adventure": "adventures.trip", "progress_goal": 1, "get_progress": 0,
                                       "complete": "Sim.TotalDaysPlayed > 0")";
    const auto versions = TwoVersions(cOpen, cQuest);
    const MetaWorld world(versions);
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    const Ref<Adventure> adventure = sim->AdventureManager()->GetAdventures().at(0);
    EXPECT_FALSE(adventure->CompletionQuest());
    versions->Use("b", "");
    sim->StartSession({.StaticDataHash = "b"});
    ASSERT_TRUE(adventure->CompletionQuest());
    EXPECT_FALSE(adventure->IsCompleted());
    sim->StartSession({.StaticDataHash = "b"});
    EXPECT_TRUE(adventure->IsCompleted());
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 3); // the adventure's reward
}

void PayForPowerups(AdventurePoint& point) { // with five diamonds, for a round that hasn't begun
    point.ActiveZidorRooms.Add({}, New<ZidorRoom>());
    point.AddAvailablePowerupsBundle({}, {}, 1, false, {{IDs::Resources::Diamonds, 5}});
}

TEST(AdventuresContent, UnlocksByRequirementAndAddsNewAdventures) {
    static constexpr const char *cTrip = R"("adventure_points.x"],
        "unlock_requirements": {"exp": "Sim.AdventureManager.GetStars() > 0"})",
                                *cBoth = R"("adventure_points.x"]},
        "visit": {"activate_on_start": true, "points": ["adventure_points.y"])";
    const auto versions = TwoVersions(cTrip, cBoth);
    const MetaWorld world(versions);
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    const Ref<Adventure> trip = sim->AdventureManager()->GetAdventures().at(0);
    EXPECT_EQ(trip->State(), AdventureState::ActiveLocked);
    sim->Process([&] { trip->AllPoints().at(0)->SetStars(1); });
    EXPECT_EQ(trip->State(), AdventureState::ActiveUnlocked);

    versions->Use("b", "");
    sim->StartSession({.StaticDataHash = "b"});
    sim->StartSession({.StaticDataHash = "b"});
    ASSERT_EQ(sim->AdventureManager()->GetAdventures().size(), 2u);

    PayForPowerups(*sim->AdventureManager()->GetAdventures()[1]->AllPoints().at(0));
    versions->Use("a", "");
    sim->StartSession({.StaticDataHash = "a"});
    EXPECT_EQ(sim->AdventureManager()->GetAdventures().size(), 1u);
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 5) << "the powerups there were never used";
}

// Between the sessions, the content replaces one of the adventure points with another.
TEST(AdventuresContent, UpdatesThePointsAtTheStartOfASession) {
    const auto versions =
        TwoVersions(R"("adventure_points.x", "adventure_points.y"])", R"("adventure_points.z", "adventure_points.x"])");
    const MetaWorld world(versions);
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    const Ref<Adventure> adventure = sim->AdventureManager()->GetAdventures().at(0);
    EXPECT_TRUE(adventure->IsCompleted()); // an adventure without a condition is completed immediately
    const Ref<AdventurePoint> gone = adventure->AllPoints().at(1);
    PayForPowerups(*gone);

    versions->Use("b", "");
    sim->StartSession({.StaticDataHash = "b"});
    std::string points;
    for (const Ref<AdventurePoint>& point : adventure->AllPoints())
        points += point->Proto()->Name() + (point->State() == PointState::Complete ? "! " : " ");
    EXPECT_EQ(points, "x z! ");
    EXPECT_FALSE(gone->Sim());
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 5) << "the powerups there were never used";
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
