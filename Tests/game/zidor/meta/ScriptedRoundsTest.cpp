#include "game/zidor/meta/PaidRounds.h"

#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/loot/LootCommands.h"
#include "game/loot/PrizeBoxes.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/AwardLootScriptedGame.h"
#include "game/zidor/meta/GameChoices.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::HasSubstr;

struct ScriptedRoundsTest : testing::Test {
    PaidRounds player;
    MetaSimulation& sim = *player.sim;
    const Ref<ProtoScriptedZidorGame> first = GameContent<ProtoScriptedZidorGame>("scripted_zidor_games.first_round");

    ~ScriptedRoundsTest() override { GameEnvironment()->Config.IsDebugEnv = false; }

    void StartScriptedRound() {
        const auto mark = New<MarkScriptedGameInProgressCmd>();
        mark->ProtoScriptedGame = first;
        player.Do(mark);
        const auto start = player.NewStart("london", 1);
        start->Offline = true;
        player.StartAndPay(start);
    }
    std::string AwardAndGetErrors(const Ref<EndOfGameMessage>& message) {
        const auto award = New<AwardLootScriptedGameCmd>();
        award->ProtoScriptedGame = first;
        award->EndOfGameMessage = message;
        const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
        const auto before = std::exchange(QzLogger::DefaultLogger, logger);
        player.Do(award);
        QzLogger::DefaultLogger = before;
        return logger->GetFullLogText(1'000);
    }
    GeneratedLoot Loot(const char* resource, FixedPointNumber amount) const {
        return {.Type = LootType::Resource, .Proto = GameContent<ProtoResource>(resource), .Amount = amount};
    }
};

TEST_F(ScriptedRoundsTest, PayOnce) {
    StartScriptedRound();
    EXPECT_TRUE(sim.ScriptedGameIsInProgress(first));
    player.Play(
        0, [] { return true; }, first);
    const Ref<EndOfGameMessage> result = player.round->GetEndOfGameMessageForOffline(player.round.Get());
    const auto box = New<DEBUG_GenerateLootCmd>();
    box->LootDescriptors.resize(2);
    box->LootDescriptors[0].Loot = {.Type = LootType::PrizeBox,
                                    .Proto = GameContent<Proto::ProtoPrizeBox>("prize_boxes.small"),
                                    .Amount = FixedPointNumber(1)};
    box->LootDescriptors[1].Loot = {.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(1)};
    GameEnvironment()->Config.IsDebugEnv = true;
    player.Do(box);
    EXPECT_EQ(AwardAndGetErrors(result), "");
    EXPECT_EQ(sim.PendingLootContainers.size(), 1u) << "the player must be able to open the box later";
    EXPECT_EQ(player.Chips(), 5000 - 200 + player.round->GetPlayerRankValue());
    EXPECT_EQ(sim.Player()->XP(), 46) << "players who have already played get the round's experience, too";
    EXPECT_TRUE(sim.HasCompletedScriptedGame(first));
    EXPECT_EQ(player.SendAndCompare(), "");

    const int32_t before = player.Chips();
    StartScriptedRound();
    result->Ticket = player.Ticket();
    EXPECT_THAT(AwardAndGetErrors(result), HasSubstr("No such scripted round is being played"));
    EXPECT_EQ(player.Chips(), before - 200);
}

// The results come from the client, so a manipulated client could claim anything.
TEST_F(ScriptedRoundsTest, PayNothingToAPlayerWhoClaimsTooMuch) {
    const GeneratedLoot experience{.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(51)};
    const std::vector<GeneratedLoot> many(4500, Loot("resources.stamina", FixedPointNumber::OneHalf));
    const struct {
        std::function<void(EndOfGameMessage&)> claim;
        const char* refusal;
    } cCases[] = {
        {[&](auto& message) { message.JackpotLoot = {Loot("resources.stamina", FixedPointNumber(2001))}; },
         "player attempted to claim more resource loot (stamina x2001) for scripted game than was allowed (x2000)"},
        {[&](auto& message) { message.BoardLoot = many; }, "(stamina x2250)"},
        {[&](auto& message) { message.BoardLoot = {experience}; },
         "player attempted to claim more xp (x51) for scripted game than was allowed (x51)"},
        {[&](auto& message) { message.LootContainers = {{Loot("resources.gold", FixedPointNumber(99))}}; },
         "player attempted to claim more collectible boxes for scripted game than was allowed"},
    };
    for (const auto& [claim, refusal] : cCases) {
        StartScriptedRound();
        const int32_t chips = player.Chips(), diamonds = player.AmountOf(IDs::Resources::Diamonds);
        const auto message = New<EndOfGameMessage>();
        message->BetLevel = GameContent<ProtoZidorBetLevel>("zidor_bet_levels.london_200");
        message->RoomData.RoomProto = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.london");
        message->Ticket = player.Ticket();
        message->ZidorBonusAwards = {{0, {}}}; // a bingo completes the round
        claim(*message);
        EXPECT_THAT(AwardAndGetErrors(message), HasSubstr(refusal));
        EXPECT_EQ(player.Chips(), chips);
        EXPECT_EQ(player.AmountOf(IDs::Resources::Diamonds), diamonds);
        EXPECT_FALSE(sim.HasCompletedScriptedGame(first));
        EXPECT_EQ(player.SendAndCompare(), "");
    }
}

// The player reports a lost round with others as a scripted round to avoid its price.
TEST_F(ScriptedRoundsTest, CantSettleARoundWithOthers) {
    player.Do(player.NewStart("london", 1));
    player.Play(2, [balls = 0]() mutable { return ++balls < 10; });
    player.round->SetConnected();
    const auto mark = New<MarkScriptedGameInProgressCmd>();
    mark->ProtoScriptedGame = first;
    player.Do(mark);
    const auto nothing = New<EndOfGameMessage>();
    nothing->Ticket = player.Ticket();
    nothing->RoomData.RoomProto = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.london");
    EXPECT_EQ(AwardAndGetErrors(nothing), "");
    player.Award({player.ResultOf(player.round)});
    EXPECT_EQ(player.Chips(), 5000 - 200 + player.round->GetPlayerRankValue());
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(ScriptedRoundsTest, PayOnlyLootThatTheContentAllows) {
    StartScriptedRound();
    const int32_t chips = player.Chips(), diamonds = player.AmountOf(IDs::Resources::Diamonds);
    const auto message = New<EndOfGameMessage>();
    message->BetLevel = GameContent<ProtoZidorBetLevel>("zidor_bet_levels.london_200");
    message->RoomData.RoomProto = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.london");
    message->Ticket = player.Ticket();
    message->ZidorBonusAwards = {{0, {}}};
    message->BoardLoot = {Loot("resources.stamina", FixedPointNumber(300)),
                          Loot("resources.gold", FixedPointNumber(50)),
                          Loot("resources.stamina", FixedPointNumber(1700))};
    EXPECT_EQ(AwardAndGetErrors(message), "");
    EXPECT_EQ(player.Chips(), chips + 2000);
    EXPECT_EQ(player.AmountOf(IDs::Resources::Diamonds), diamonds);
    EXPECT_EQ(message->BoardLoot.size(), 3u); // the command doesn't modify the message
    EXPECT_EQ(player.SendAndCompare(), "");
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
