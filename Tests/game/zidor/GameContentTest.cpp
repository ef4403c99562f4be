#include "game/zidor/GameContent.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootPreview.h"
#include "game/store/IAPLists.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

TEST(GameContentTest, CompilesWithoutAWarning) {
    EXPECT_EQ(CompiledGameContent().messages, "");
    EXPECT_TRUE(CompiledGameContent().root);
}

TEST(GameContentTest, ReportsRewardTemplatesThatDontExist) {
    const std::string messages = CompileGameContentWith(R"({"prize_boxes": {
        "store": {"rewards_template": "StoreDialog"}, "nowhere": {"rewards_template": "Nowhere"}}})")
                                     .messages;
    EXPECT_THAT(messages, testing::HasSubstr("Rewards template UI/Nowhere does not exist."));
    EXPECT_THAT(messages, testing::Not(testing::HasSubstr("UI/StoreDialog")));
}

// If two packs have the same product, players pay the price of one for the other.
TEST(GameContentTest, EachProductBelongsToOnePack) {
    std::map<std::string, std::string> packs;
    for (const Ref<ProtoIAPList>& pack : AllIAPLists(*CompiledGameContent().root))
        for (const auto& [provider, products] : pack->IAPsByProvider)
            for (const std::string& product : products)
                EXPECT_EQ(packs.try_emplace(product, pack->Name()).first->second, pack->Name()) << product;
}

struct RoomContentTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoZidorRoom> london = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const Ref<ProtoZidorRoom> kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");
};

TEST_F(RoomContentTest, AllRoomsHaveSeasonStars) {
    const auto events = GameContent<ProtoCollection<ProtoScheduledEvent>>("scheduled_events");
    const auto rooms = GameContent<ProtoCollection<ProtoZidorRoom>>("zidor_rooms");
    for (const Ref<ProtoScheduledEvent>& event : *events)
        for (const Ref<ProtoZidorRoom>& room : *rooms)
            if (event->IsZidorPassEvent() && room->ProtoName() != "hall") // only exists in tests
                EXPECT_TRUE(std::ranges::any_of(
                    event->PreplacedPowerups,
                    [&](const auto& each) { return std::ranges::count(each->Rooms, ProtoRef<ProtoZidorRoom>(room)); }))
                    << event->ProtoPath() << " lacks " << room->ProtoPath();
}

TEST_F(RoomContentTest, BingoValueDependsOnPlaceAndBingosPerCard) {
    const Ref<ProtoZidorRoom> hall = GameContent<ProtoZidorRoom>("zidor_rooms.hall");
    const Ref<BetContext> bet = hall->GetValidBetContexts().at(0);
    std::vector<int32_t> places, cards;
    for (int32_t i = 1; i <= 5; ++i) places.push_back(hall->GetZidorPlaceRank(bet, i));
    for (int32_t i = 0; i <= 3; ++i) cards.push_back(hall->GetZidorCardRank(bet, i));
    EXPECT_THAT(places, ElementsAre(5000, 2500, 1250, 1250, 1250));
    EXPECT_THAT(cards, ElementsAre(0, 500, 1500, 1500));
    EXPECT_EQ(ProtoZidorRoom::GetChipCount(bet, hall->DaubReward), 50);
    EXPECT_THROW(hall->GetZidorPlaceReward(0), ArgumentOutOfRangeException);
}

// The smallest reward for a place must be at least the largest reward for the next place.
TEST_F(RoomContentTest, BetterPlacesNeverPayLess) {
    const auto rooms =
        CompiledGameContent().root->GetByID<ProtoCollection<ProtoZidorRoom>>(ProtoIDGen::FromPath("zidor_rooms"));
    for (const Ref<ProtoZidorRoom>& room : *rooms)
        for (const ProtoRef<ProtoZidorBetLevel>& bet : room->BetLevels) {
            const auto rewardOf = [&](int32_t place) {
                return PreviewLoot(*room->GetZidorPlaceReward(place), New<BetContext>(nullptr, bet.Proto())).at(0);
            };
            for (int32_t place = 1; place <= room->MaxPlayers; ++place)
                EXPECT_GE(rewardOf(place).LowerRange, rewardOf(place + 1).UpperRange)
                    << bet->ProtoPath() << ", place " << place;
        }
}

TEST_F(RoomContentTest, ABingoPaysAtLeastThePriceOfItsCard) {
    const auto rooms =
        CompiledGameContent().root->GetByID<ProtoCollection<ProtoZidorRoom>>(ProtoIDGen::FromPath("zidor_rooms"));
    for (const Ref<ProtoZidorRoom>& room : *rooms)
        for (const Ref<BetContext>& bet : room->GetValidBetContexts())
            EXPECT_GE(room->GetZidorCardRank(bet, 1) + room->GetZidorPlaceRank(bet, room->MaxPlayers),
                      bet->BetLevel()->BetAmount)
                << bet->BetLevel()->ProtoPath();
}

TEST_F(RoomContentTest, PriceIsTheBetForEachCard) {
    const auto price = [&](int32_t cards) {
        const auto context = New<ZidorCostContext>(cards, london->BetLevels[0].Proto(), sim);
        return london->CostToPlay->GetCosts(Ref<IZidorCostContext>(context)).at(0).Amount;
    };
    EXPECT_EQ(price(2), 400);
    EXPECT_EQ(price(4), 800);
    EXPECT_EQ(kitchen->MinimumBet(sim), 100);
    EXPECT_THROW(New<ProtoZidorRoom>()->MinimumBet(sim), InvalidOperationException);
}

TEST_F(RoomContentTest, RoomUnlocksWithEnoughStars) {
    const auto point = New<Adventures::AdventurePoint>();
    const auto isOpen = [&] {
        return kitchen->UnlockRequirement->CheckRequirements(New<UnlockableRoomContext>(point));
    };
    EXPECT_FALSE(isOpen());
    point->Stars = 1;
    EXPECT_TRUE(isOpen());
}

TEST_F(RoomContentTest, RoomHasPowerupsWithCostsAndCooldowns) {
    std::string names;
    for (const auto& powerup : london->AvailablePowerups()) names += std::string(powerup->ProtoName()) + ' ';
    EXPECT_EQ(
        names,
        "free_daub hourglass purse surprise dominoes firework rocket bubbles clover double_chips chest club_ball ");

    const auto costOf = [&](bool isPremium, int32_t cards) {
        return london->PowerupRollSettings->GetCosts(isPremium, cards)->GetCosts(New<PowerupRollCostContext>(sim));
    };
    EXPECT_EQ(costOf(false, 4).at(0).Amount, 0);
    EXPECT_EQ(costOf(true, 2).at(0).Amount, 5);
    EXPECT_TRUE(london->GetPowerupsSplitByCard(sim));

    // The room has no loot table for the purse, so the purse's own table is used.
    const auto purse = GameContent<ProtoPowerup>("power_ups.purse");
    EXPECT_EQ(london->GetLootTableForPowerup(purse), purse->BuiltInLoot);
    EXPECT_EQ(london->PowerupCooldowns().At(2), TimeSpan::FromSeconds(15));
    EXPECT_THROW(london->PowerupCooldowns().At(3), KeyNotFoundException);
}

TEST_F(RoomContentTest, HasAScoreboardForEachDay) {
    sim->UpdateTo(sim->CommandTime());
    EXPECT_EQ(london->GetTodayScoreboardName(*sim), "london_21-03-04");
    EXPECT_EQ(london->GetYesterdayScoreboardName(*sim), "london_21-03-03");
}

TEST_F(RoomContentTest, SeenRoomUnlockCmdKeepsEarlierFlags) {
    const auto point = sim->AddToSim(New<Adventures::AdventurePoint>());
    point->ActiveZidorRooms.Add(london, New<ZidorRoom>());
    const auto markSeen = [&](auto flag) {
        const auto command = New<SeenRoomUnlockCmd>();
        command->ZidorRoom = london;
        command->AdventurePointRef = point;
        if (flag) (*command).*flag = true;
        sim->Process([&] { command->Apply(*sim); });
    };
    markSeen(&SeenRoomUnlockCmd::HasSeenStarUpRoomUnlock);
    markSeen(&SeenRoomUnlockCmd::HasSeenCardSelectRoom);
    markSeen(decltype (&SeenRoomUnlockCmd::HasSeenCardSelectRoom)());
    const ZidorRoom& room = *point->ActiveZidorRooms.At(london);
    EXPECT_TRUE(room.HasSeenStarUpRoomUnlock && room.HasSeenCardSelectRoom);
    EXPECT_FALSE(room.HasSeenRoomUnlockInterstitial || room.HasSeenRoomSelectRoomUnlock);
}

TEST(ZidorRoomPowerupsTest, BundlesAreSplitByNumberOfCardsOnRequest) {
    ZidorRoomPowerups powerups;
    for (int32_t cards : {1, 2, 1}) powerups.AvailablePowerupBundles.push_back({cards, New<PowerupsBundle>()});
    EXPECT_EQ(powerups.GetPowerupsBundles(1, true).size(), 2u);
    EXPECT_EQ(powerups.GetPowerupsBundles(1, false).size(), 3u);
    powerups.RemovePowerupsBundles(1, true);
    EXPECT_FALSE(powerups.HasPowerupsBundle(1, true));
    EXPECT_TRUE(powerups.HasPowerupsBundle(2, true));
    powerups.RemovePowerupsBundles(1, false);
    EXPECT_FALSE(powerups.HasPowerupsBundle(2, true));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
