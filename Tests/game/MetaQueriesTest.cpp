// Tests simple queries and commands of MetaSimulation.
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/leagues/LeagueEvent.h"
#include "game/loot/LootCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/quests/Stickers.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/meta/GameChoices.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct MetaQueriesTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);

    MetaQueriesTest() { world.player->SetSim(sim); }
    int32_t Chips() const { return sim->Resources()->Chips()->Current(); }
};

TEST_F(MetaQueriesTest, APlayerWithoutChipsGetsTheSmallestBet) {
    world.Handle(New<GiveOutOfChipsConsolationCmd>());
    EXPECT_EQ(Chips(), 5000);
    const int32_t smallest = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.london")->MinimumBet(sim);
    sim->Resources()->Chips()->Spend(4970);
    EXPECT_EQ(sim->EligibleConsolationOfferAmount(), smallest - 30);
    world.Handle(New<GiveOutOfChipsConsolationCmd>());
    world.Handle(New<GiveOutOfChipsConsolationCmd>());
    EXPECT_EQ(Chips(), smallest);

    int32_t gifts = 1;
    for (int32_t times = 0; times < 10; ++times) {
        sim->Resources()->Chips()->SetStackCount(0);
        if (times % 2)
            world.Handle(New<GiveOutOfChipsConsolationCmd>());
        else
            world.Handle(New<IncreaseChipsCmd>(1000));
        gifts += Chips() > 0;
    }
    EXPECT_EQ(gifts, 5);
    EXPECT_EQ(sim->EligibleConsolationOfferAmount(), 0) << "the number of gifts per day must be limited";
    sim->Stats()->Reset(ProtoStat::ResetFrequency::Daily);
    EXPECT_EQ(sim->EligibleConsolationOfferAmount(), smallest);
}

TEST_F(MetaQueriesTest, OnlyItemsOfTheLastSelectedRoomPayBonusLoot) {
    const auto spoon = GameContent<Proto::ProtoRoomItem>("room_items.spoon");
    EXPECT_FALSE(sim->CheckLastRoomSelectedBonusLoot(spoon));
    const auto select = New<RoomSelectedCmd>();
    select->Room = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.kitchen");
    world.Handle(select);
    EXPECT_TRUE(sim->CheckLastRoomSelectedBonusLoot(spoon));
    EXPECT_FALSE(sim->CheckLastRoomSelectedBonusLoot(GameContent<Proto::ProtoRoomItem>("room_items.cup")));
}

TEST_F(MetaQueriesTest, StickerLimitsFollowTheCollectionsOfAPoint) {
    const auto london = GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1");
    const auto bus = GameContent<ProtoSticker>("stickers.bus");
    const auto teapot = GameContent<ProtoSticker>("stickers.teapot");
    EXPECT_EQ(sim->GetStickerResourceLimit(bus, london), 2 + bus->GetResourceLimitAdd(0));
    EXPECT_EQ(sim->GetStickerResourceLimit(teapot, london), INT32_MAX);
    EXPECT_EQ(bus->GetResourceLimitAdd(5), 4) << "additional stars must use the last value in the content";
}

TEST_F(MetaQueriesTest, TheMissingAmountOfAResourceIsPublished) {
    int32_t missing = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const NotEnoughResourcesEvent& event) {
        missing = event.AmountNeeded - event.AmountOwned;
    });
    const auto missingOf = [&](int32_t resource, int32_t needed) {
        const auto command = New<NotEnoughResourcesCmd>();
        command->ResourceID = resource;
        command->AmmountNeeded = needed;
        world.Handle(command);
        return std::exchange(missing, 0);
    };
    EXPECT_EQ(missingOf(IDs::Resources::Diamonds, 50), 30);
    EXPECT_EQ(missingOf(IDs::Resources::Diamonds, 20), 0);
    EXPECT_EQ(missingOf(0, 20), 0);

    // A player who can afford the highest bet in every open room has enough chips, no matter what the client reports.
    bool isPoor = false;
    subscriber.SubscribeGlobal(sim->EventDispatcher(),
                               [&](const NotEnoughResourceForPreviousBetEvent&) { isPoor = true; });
    for (const int32_t chips : {100, 1'000'000}) {
        sim->Resources()->Chips()->SetStackCount(chips);
        world.Handle(New<NotEnoughResourceForPreviousBetCmd>());
        EXPECT_EQ(std::exchange(isPoor, false), chips == 100);
        EXPECT_EQ(missingOf(IDs::Resources::Chips, 2'000'000), chips == 100 ? 1'999'900 : 0);
    }
}

TEST_F(MetaQueriesTest, PropertiesReportActiveOffersAndPasses) {
    const auto is = [&](const char* name) { return sim->GetType().FindProperty(name)->Read(*sim).As<bool>(); };
    EXPECT_FALSE(is("RollingOfferActivated") || is("RollingOfferEventActivated") || is("BonusRoundActivated") ||
                 is("ZidorPassActivated"));
    sim->Process([&] {
        sim->TacticalOfferManager()->ActivateOffer(GameContent<ProtoTacticalOffer>("tactical_offers.ladder"));
        sim->ZidorPass()->OnActivate(GameContent<Proto::ProtoZidorPass>("zidor_pass.spring"), "spring");
    });
    EXPECT_TRUE(is("RollingOfferActivated") && is("ZidorPassActivated"));
    Value ladder = std::string("ladder");
    EXPECT_TRUE(sim->GetType().FindMethod("IsOfferActive")->Invoke(*sim, {&ladder, 1}).As<bool>());
}

TEST_F(MetaQueriesTest, OnlyTestersCanSkipToTheMidGameState) {
    world.Handle(New<DEBUG_MidGameStateCmd>());
    EXPECT_EQ(Chips(), 5000);
    sim->IsProcessingAdminInteraction = true;
    world.Handle(New<DEBUG_MidGameStateCmd>());
    EXPECT_EQ(Chips(), 100'000);
    EXPECT_TRUE(sim->AdventureManager()->IsAdventurePointCompleted(
        GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1")));
    EXPECT_TRUE(sim->ActiveFTUESteps().empty());
}

TEST_F(MetaQueriesTest, ManagersHaveTheirClassNamesAsAliases) {
    const auto read = [&](const char* name) { return sim->GetType().FindProperty(name)->Read(*sim); };
    for (const auto& [name, other] : {std::pair("MOTD", "MOTDManager"),
                                      {"GlobalPowerupManager", "GlobalPowerups"},
                                      {"ZidorPassMetaData", "ZidorPass"},
                                      {"WyCorvathPersistence", "Loyalty"}})
        EXPECT_TRUE(read(name).As<Ref<Object>>() && read(name).As<Ref<Object>>() == read(other).As<Ref<Object>>())
            << name;
    EXPECT_EQ((read("LeagueEvents").As<Dictionary<std::string, Ref<LeagueEvent>>>().Count()), 0);
    Value point = GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1");
    EXPECT_TRUE(sim->GetType().FindMethod("IsAdventurePointVisible")->Invoke(*sim, {&point, 1}).As<bool>());
}

TEST(MetaSimBuilderTest, NewPlayersGetTheStartingLoot) {
    const MetaWorld world(CompileWithAllCommands(R"({
        "resources": {"stamina": {"soft_limit": 99, "hard_limit": 99}, "gold": {"soft_limit": 9, "hard_limit": 9}},
        "misc": {"starting_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 40, "max_amount": 40}]}}})"));
    EXPECT_EQ(world.NewPlayer(1)->Resources()->Chips()->Current(), 40);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
