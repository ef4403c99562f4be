#include "game/zidor/meta/PaidRounds.h"

#include "core/events/Subscriber.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/Reward.h"
#include "game/loot/RewardsReport.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/content/ZidorAwards.h"
#include "serialization/SerializationUtil.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

// Tests the awards of a round in the room "kitchen". The round isn't played: the tests write its result message.
struct GameAwardsTest : testing::Test {
    PaidRounds player;
    MetaSimulation& sim = *player.sim;
    std::vector<RewardsReportGenerated> reports;
    Subscriber events;
    const Ref<EndOfGameMessage> message = New<EndOfGameMessage>();

    GameAwardsTest() {
        events.SubscribeGlobal(sim.EventDispatcher(),
                               [this](const RewardsReportGenerated& report) { reports.push_back(report); });
        const auto kitchen = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.kitchen");
        message->BetLevel = kitchen->BetLevels[0];
        message->RoomData.RoomProto = kitchen;
        message->NumberOfCards = 1;
        message->Connected = true;
        player.OpenAllRooms(1);
    }
    void AwardOnPhone() {
        player.StartAndPay(player.NewStart("kitchen", 1));
        message->Ticket = player.Ticket();
        player.Award({Serialization::SerializationUtil::SerializeToBase64(message)});
    }
    void AwardOnPhoneAndServer() {
        AwardOnPhone();
        EXPECT_EQ(player.SendAndCompare(), "");
    }
    static GeneratedLoot ResourceLoot(const std::string& resource, int32_t amount) {
        return {.Type = LootType::Resource,
                .Proto = GameContent<ProtoResource>("resources." + resource),
                .Amount = FixedPointNumber(amount)};
    }
    static GeneratedLoot Chips(int32_t amount) { return ResourceLoot("stamina", amount); }
    static GeneratedLoot Experience(int32_t amount) {
        return {.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(amount)};
    }
};

TEST_F(GameAwardsTest, PowerupsMultiplyAllLootButJackpots) {
    const auto doubled = GameContent<ProtoPowerup>("power_ups.double_chips");
    message->LootModifiers = {doubled, doubled};
    message->ReceivedQuadPowerballBonus = true;
    message->QuadPowerballBonusAmount = FixedPointNumber(4);
    message->BoardLoot = {Chips(10), Experience(3)};
    message->LootContainers = {{Chips(20)}};
    message->JackpotLoot = {Chips(100)};
    AwardOnPhoneAndServer();
    EXPECT_EQ(player.Chips(), 5000 - 100 + 12 * (10 + 20) + 100);
    EXPECT_EQ(sim.Player()->XP(), 12);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].BoardAwards.at(0).WholeAmount(), 10); // BoardAwards excludes the multiplier
    EXPECT_EQ(reports[0].AllZidorLoot.at(0).WholeAmount(), 120);
    EXPECT_EQ(reports[0].ResourceMultiplier, FixedPointNumber(12));
    EXPECT_EQ(sim.PendingLootContainers.at(0).at(0).WholeAmount(), 240);
}

TEST_F(GameAwardsTest, TheBetTierAndFourPowerballsMultiplyExperience) {
    const auto london = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.london");
    message->RoomData.RoomProto = london;
    message->BetLevel = london->BetLevels[1]; // doubles the experience per daub
    message->ReceivedQuadPowerballBonus = true;
    message->QuadPowerballBonusAmount = FixedPointNumber(4);
    message->BoardLoot = {Experience(5)};
    AwardOnPhoneAndServer();
    EXPECT_EQ(sim.Player()->XP(), 5 * 2 * 4);
}

TEST_F(GameAwardsTest, BingosOnEachCardArePaid) {
    const auto first = GameContent<ProtoZidorAward>("zidor_awards.hall");
    const auto second = GameContent<ProtoZidorAward>("zidor_awards.hall_double");
    message->ZidorBonusAwards = {{0, {0, first}}, {1, {1, second}}};
    AwardOnPhoneAndServer();
    EXPECT_EQ(player.Chips(), 5000 - 100 + 50 + 150);
}

TEST_F(GameAwardsTest, OtherLootIsPaidIfTheBetTierHasNoBonus) {
    const auto hall = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.hall");
    message->RoomData.RoomProto = hall;
    message->BetLevel = hall->BetLevels[1];
    message->BoardLoot = {Experience(120)};
    AwardOnPhoneAndServer();
    EXPECT_EQ(player.Chips(), 5000 - 100 + 500 + 750) << "the rewards for both new levels must be paid";
    EXPECT_EQ(reports.size(), 1u);
}

TEST_F(GameAwardsTest, EachLevelGainedInTheRoundIsPaid) {
    message->BoardLoot = {Experience(120)};
    AwardOnPhoneAndServer();
    EXPECT_EQ(sim.Player()->Level(), 3);
    ASSERT_EQ(reports.size(), 1u);
    std::vector<int32_t> chips;
    for (const GeneratedLoot& loot : reports[0].LevelUpAwards) chips.push_back(loot.WholeAmount());
    EXPECT_THAT(chips, ElementsAre(500, 750));
    EXPECT_EQ(player.Chips(), 5000 - 100 + 500 + 750);
}

TEST_F(GameAwardsTest, ALevelGainedThroughALevelUpIsPaidOnce) {
    events.SubscribeGlobal(sim.EventDispatcher(), [this](const PlayerLevelUpEvent& event) {
        if (event.PreviousLevel == 1) ClaimLoot(sim, {Experience(70)});
    });
    message->BoardLoot = {Experience(50)};
    AwardOnPhone();
    EXPECT_EQ(player.Chips(), 5000 - 100 + 500 + 750);
    sim.Process([&] { ClaimLoot(sim, {Experience(100)}); });
    EXPECT_EQ(player.Chips(), 5000 - 100 + 500 + 750 + 800)
        << "a level gained outside of a round must be paid immediately";
}

TEST_F(GameAwardsTest, LiveEventsDoubleExperienceAndFoundItems) {
    for (const char* table : {"double_xp", "harvest_boost", "pancake_boost", "pass_boost", "energy_boost"})
        message->EventLootTables.push_back(GameContent<ProtoEventLootTable>("event_loot_tables." + std::string(table)));
    const std::pair<const char*, int32_t> cFound[] = {
        {"apple", 6}, {"pear", 1}, {"egg", 2}, {"flour", 1}, {"pass_point", 6}};
    message->BoardLoot = {Experience(12)};
    for (const auto& [resource, amount] : cFound) message->RoomItemLoot.push_back(ResourceLoot(resource, amount));
    message->NumberOfDaubs = 30;
    AwardOnPhoneAndServer();
    const auto amountOf = [&](const std::string& resource) {
        return player.AmountOf(ProtoIDGen::FromPath("resources." + resource));
    };
    for (const auto& [resource, amount] : cFound) EXPECT_EQ(amountOf(resource), 2 * amount) << resource;
    EXPECT_EQ(sim.Player()->XP(), 24);
    EXPECT_EQ(amountOf("event_bar_energy"), 6 + 3);
}

TEST_F(GameAwardsTest, TheEventBoosterAddsEnergyEvenAfterFewDaubs) {
    message->EventLootTables = {GameContent<ProtoEventLootTable>("event_loot_tables.energy_boost")};
    message->NumberOfDaubs = 9;
    AwardOnPhoneAndServer();
    EXPECT_EQ(player.AmountOf(ProtoIDGen::Of("resources.event_bar_energy")), 1);
}

// An update has removed the bet and one of the awards from the content.
TEST_F(GameAwardsTest, LootIsPaidIfTheBetAndAnAwardWereRemoved) {
    message->BetLevel = ProtoRef<ProtoZidorBetLevel>::CreateInvalid(77);
    message->ZidorBonusAwards = {{0, {0, ProtoRef<ProtoZidorAward>::CreateInvalid(78)}}};
    message->BoardLoot = {Chips(10)};
    AwardOnPhoneAndServer();
    EXPECT_EQ(player.Chips(), 5000 - 100 + 10);
    EXPECT_EQ(reports.size(), 1u);
}

// The loot tables of live events can depend on the round's other loot.
TEST(BonusLootTableContextTest, ProvidesTheRoundsLootToExpressions) {
    const auto root = CompileWithAllCommands(R"j({
        "resources": {"stamina": {"soft_limit": 9, "hard_limit": 9}, "gold": {"soft_limit": 9, "hard_limit": 9}},
        "event_loot_tables": {"more": {"loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "PlayerExperience",
             "min_amount": "GetAmountOfResource(BoardPickupLoot, @p{resources.gold}) + GetAmountOfXP(AllLoot) * 10",
             "max_amount": "LootContainsResource(AllLoot, @p{resources.gold}) || LootContainsXP(BoardPickupLoot) ? 1000 : 0"}]}}}
    })j");
    ASSERT_TRUE(root);
    const auto find = [&]<class T>(const char* path) { return root->GetByID<T>(ProtoIDGen::FromPath(path)); };
    const auto context = New<BonusLootTableContext>();
    context->BoardPickupLoot = {{.Type = LootType::Resource,
                                 .Proto = find.operator()<ProtoResource>("resources.gold"),
                                 .Amount = FixedPointNumber(7)}};
    context->AllLoot = {{.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(2)}};
    const auto table = find.operator()<ProtoEventLootTable>("event_loot_tables.more");
    for (const Ref<ProtoLootTableEntry>& entry : table->LootTable->Preview(context)) {
        const auto seen = Express::ContextOf<BonusLootTableContext>(context);
        EXPECT_EQ(entry->MinAmount->Evaluate(seen), 27);
        EXPECT_EQ(entry->MaxAmount->Evaluate(seen), 0);
    }
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
