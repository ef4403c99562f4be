#include "game/zidor/meta/PaidRounds.h"

#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/RewardsReport.h"
#include "game/messages/ServerMessages.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/ProtoQuest.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerCommands.h"
#include "game/shared/BackendRequests.h"
#include "game/stats/StatTracker.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/round/ZidorSimDTO.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;

struct PaidRoundsTest : testing::Test {
    // This random state gives the first round the seed that other tests use, RoundWorld::cSeed.
    PaidRounds player{-8652975856154528191};
    MetaSimulation& sim = *player.sim;
    Subscriber events;
    std::vector<std::string> deleted; // message ids from the latest deletion request

    PaidRoundsTest() {
        events.SubscribeGlobal(sim.EventDispatcher(),
                               [this](const RequestDeleteMessages& request) { deleted = request.MessageIds; });
    }
    int32_t AwardAndCountPaid(const std::vector<std::string>& results) {
        int32_t paid = 0;
        Subscriber reports;
        reports.SubscribeGlobal(sim.EventDispatcher(), [&](const RewardsReportGenerated&) { ++paid; });
        player.Award(results);
        return paid;
    }
};

TEST_F(PaidRoundsTest, TakeTheBetAndPayTheWinnings) {
    std::vector<RewardsReportGenerated> reports;
    events.SubscribeGlobal(sim.EventDispatcher(),
                           [&](const RewardsReportGenerated& report) { reports.push_back(report); });
    std::optional<RequestScoreboardUpdate> score;
    events.SubscribeGlobal(sim.EventDispatcher(), [&](const RequestScoreboardUpdate& update) { score = update; });

    ASSERT_EQ(player.Chips(), 5000);
    const auto start = player.NewStart("hall", 2);
    player.Do(start);
    EXPECT_EQ(player.Chips(), 5000);
    const auto dto = player.client.store->Load<ZidorSimDTO>(ZidorSimDTO::PID);
    EXPECT_EQ(dto->SimSeed, RoundWorld::cSeed);
    EXPECT_EQ(sim.Random()->PeekCurrent(), dto->SimSeed);
    EXPECT_EQ(dto->PlayedGames, 0);
    player.sessionID = "room 1";
    player.Do(New<StartGameSessionCmd>("room 1"));
    EXPECT_EQ(player.Chips(), 4600);

    player.Play(2);
    player.round->SetConnected();
    const std::string result = player.ResultOf(player.round);
    player.Award({result, result}); // the result arrives twice, but pays only once
    EXPECT_EQ(player.Chips(), 11550);
    player.Do(New<EndZidorGameCmd>());
    EXPECT_EQ(player.SendAndCompare(), "");

    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].ZidorBonusAwards.At(0).Loots.at(0).WholeAmount(), 300);
    EXPECT_EQ(reports[0].BoardAwards.size() + reports[0].JackpotLoot.size(), reports[0].AllZidorLoot.size() - 4);
    ASSERT_TRUE(score);
    EXPECT_EQ(score->ScoreboardName + " " + score->EntryId, "hall_21-03-04 42");
    EXPECT_EQ(score->Delta, 6950);
    EXPECT_EQ(sim.Player()->XP(), 25);
    EXPECT_EQ(sim.Stats()->Stats().At("won_first_place").Value, 1);
    EXPECT_EQ(sim.GameSessionsCount(), 0);
}

TEST_F(PaidRoundsTest, PayOnceIfTheFirstStartFoundNoRoom) {
    player.Do(player.NewStart("hall", 2));
    player.StartAndPay(player.NewStart("hall", 2));
    player.Play(2);
    player.round->SetConnected();
    const std::string result = player.ResultOf(player.round);
    EXPECT_EQ(AwardAndCountPaid({result, result}), 1);
    EXPECT_THAT(deleted, ElementsAre("m0", "m1"));
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, ReturnTheBetIfThePlayerNeverReachedTheRoom) {
    player.StartAndPay(player.NewStart("hall", 2));
    player.Play(2);
    player.Award({player.ResultOf(player.round)});
    EXPECT_EQ(player.Chips(), 5000);
    EXPECT_EQ(player.SendAndCompare(), "");
}

// The payment and the result of the failed round may reach the server in either order.
TEST_F(PaidRoundsTest, ReturnTheBetOnlyOnce) {
    int32_t refunds = 0;
    events.SubscribeGlobal(sim.EventDispatcher(), [&](const RoundRefundedEvent&) { ++refunds; });
    for (const bool paysFirst : {true, false}) {
        const auto pay = [&] { player.Do(New<StartGameSessionCmd>("a room")); };
        player.Do(player.NewStart("hall", 2));
        if (paysFirst) pay();
        player.Play(2);
        const std::string lost = player.ResultOf(player.round);
        player.Award({lost, lost});
        pay(); // refused, because the round is over
        EXPECT_EQ(player.Chips(), 5000);
        EXPECT_EQ(refunds, 1);
        EXPECT_EQ(player.SendAndCompare(), "");
    }
}

TEST_F(PaidRoundsTest, ReturnTheBetOfAnInterruptedScriptedRound) {
    const auto start = player.NewStart("london", 1);
    const auto mark = New<MarkScriptedGameInProgressCmd>();
    mark->ProtoScriptedGame = start->Proto->ScriptedZidorGames.at(0);
    // Rounds with other players aren't refunded, because the player may have lost them.
    for (const bool isLocal : {true, false}) {
        start->Offline = isLocal;
        player.StartAndPay(start);
        player.Do(mark);
        for (int32_t session = 0; session < 2; ++session) {
            sim.StartSession({});
            EXPECT_EQ(player.Chips(), isLocal ? 5000 : 4800);
        }
    }
}

TEST_F(PaidRoundsTest, ReturnDrawnPowerupsWithTheBet) {
    const auto start = player.NewStart("london", 2);
    const auto roll = New<RollPowerupBundleCmd>();
    roll->ZidorRoomProtoRef = start->Proto;
    roll->AdventurePointRef = start->AdventurePoint;
    roll->NumCards = 2;
    player.Do(roll);
    const auto drawn = [&] {
        const auto& room = *start->AdventurePoint.Instance()->ActiveZidorRooms.At(start->Proto);
        return room.RoomPowerups->GetPowerupsBundles(2, true);
    };
    start->Powerups = drawn().at(0)->Powerups;
    for (int32_t attempt = 0; attempt < 3; ++attempt) { // the first attempts find no room
        player.Do(start);
        player.Do(New<EndZidorGameCmd>());
    }
    player.StartAndPay(start);
    EXPECT_TRUE(drawn().empty());
    player.Do(roll);
    EXPECT_EQ(player.AmountOf(IDs::Resources::Diamonds), 19)
        << "rolls mustn't be free while the round may still return its powerups";
    player.Play(2);
    // SetConnected() wasn't called, so the player never reached the room.
    const std::string lost = player.ResultOf(player.round);
    player.Award({lost, lost});
    EXPECT_EQ(player.Chips(), 5000);
    ASSERT_EQ(drawn().size(), 2u);
    EXPECT_EQ(drawn()[1]->Powerups, start->Powerups);
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, KeepTheStoredStateSmallAfterManyStarts) {
    const auto sizeAfter = [&](int32_t starts, bool areLocal, bool arePaid) {
        for (int32_t i = 0; i < starts; ++i) {
            const auto start = player.NewStart("london", 1);
            start->Offline = areLocal;
            player.Do(start);
            if (arePaid) player.Do(New<StartGameSessionCmd>(std::to_string(100 + i)));
        }
        return player.client.store->RetrievePersistencyData().size();
    };
    player.SetChips(1'000'000);
    for (const bool areLocal : {false, true}) {
        const size_t sizeAfter25 = sizeAfter(25, areLocal, false);
        EXPECT_LT(sizeAfter(100, areLocal, false), sizeAfter25 + 100);
    }
    const size_t sizeAfter25 = sizeAfter(25, true, true);
    EXPECT_LT(sizeAfter(100, true, true), sizeAfter25 + 100);
}

// The player has lost a round with others, and claims that it was a scripted round. Only the bet of the scripted round
// that started later is refunded.
TEST_F(PaidRoundsTest, DontReturnTheBetOfALostRound) {
    player.StartAndPay(player.NewStart("london", 2));
    const auto cheap = player.NewStart("london", 1);
    cheap->Offline = true;
    player.Do(cheap);
    player.Do(New<StartGameSessionCmd>(player.sessionID));
    const auto mark = New<MarkScriptedGameInProgressCmd>();
    mark->ProtoScriptedGame = cheap->Proto->ScriptedZidorGames.at(0);
    player.Do(mark);
    sim.StartSession({});
    EXPECT_EQ(player.Chips(), 5000 - 400);
}

// Players can't avoid the price by waiting to see who wins, or by paying for a cheaper round that they start in the
// meantime.
TEST_F(PaidRoundsTest, ChargeTheBetWithTheResultIfItIsUnpaid) {
    const auto expensive = player.NewStart("hall", 2);
    for (const char* paid : {"nothing", "for fewer cards", "a lower bet"}) {
        SCOPED_TRACE(paid);
        const int32_t before = player.Chips();
        expensive->BetLevel = expensive->Proto->BetLevels[*paid == 'a'];
        player.Do(expensive);
        player.sessionID = paid;
        player.Play(2, [balls = 0]() mutable { return ++balls < 10; }); // too few balls for a bingo
        player.round->SetConnected();
        int32_t price = 2 * expensive->BetLevel->BetAmount;
        if (*paid != 'n') {
            const auto other = player.NewStart("hall", *paid == 'a' ? 2 : 1);
            player.Do(other);
            player.Do(New<StartGameSessionCmd>(paid));
            price += other->NumCards * other->BetLevel->BetAmount;
        }
        const std::string lost = player.ResultOf(player.round);
        player.Award({lost, lost});
        EXPECT_EQ(player.Chips(), before - price + player.round->GetPlayerRankValue());
        EXPECT_EQ(sim.Stats()->Stats().At("won_first_place").Value, 0) << "the player mustn't win without a bingo";
    }
    const int32_t before = player.Chips();
    player.Do(expensive);
    player.sessionID = "lost while the player came in";
    player.Play(2, [] { return false; });
    player.round->SetConnected();
    player.Award({player.ResultOf(player.round)});
    EXPECT_EQ(player.Chips(), before) << "a player who hasn't daubed any number mustn't be charged";
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, PayAfterTheEventOfTheirRoomHasEnded) {
    player.OpenAllRooms();
    sim.Process([&] {
        sim.EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.weekend_fair"), "fair",
                                            sim.Now() + TimeSpan::FromHours(1));
    });
    player.OpenAllRooms(); // copies the running event to the server's state
    const auto start = player.NewStart("fairground", 2);
    const auto roll = New<RollPowerupBundleCmd>();
    roll->ZidorRoomProtoRef = start->Proto;
    roll->AdventurePointRef = start->AdventurePoint;
    roll->NumCards = 2;
    player.Do(roll);
    const auto& rooms = start->AdventurePoint.Instance()->ActiveZidorRooms;
    start->Powerups = rooms.At(start->Proto)->RoomPowerups->GetPowerupsBundles(2, true).at(0)->Powerups;
    std::vector<std::string> results;
    for (int32_t rounds = 0; rounds < 2; ++rounds) {
        player.Do(start); // the player hasn't paid yet
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    player.AdvanceClock(TimeSpan::FromHours(2));
    EXPECT_EQ(AwardAndCountPaid({results[0]}), 1);
    EXPECT_FALSE(rooms.Contains(start->Proto));
    EXPECT_EQ(player.SendAndCompare(), "");
    sim.Process([&] { sim.Stats()->ReportStat({"daily_unplayed_rounds", 10}); });
    player.OpenAllRooms();
    EXPECT_EQ(AwardAndCountPaid({results[1]}), 0)
        << "the second round mustn't pay, because its powerups were used in the first";
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, ChargeForEachOfManyUnpaidRounds) {
    player.SetChips(50'000);
    std::vector<std::string> results;
    for (int32_t round = 1; round <= 25; ++round) {
        player.Do(player.NewStart("hall", 1));
        player.Play(2, [balls = 0]() mutable { return ++balls < 20; });
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    player.Award(results);
    EXPECT_EQ(sim.Stats()->Stats().At("ltv_play_zidor").Value, 25) << "the player must be charged for every round";
}

// The number of results exceeds the number of settled rounds that the game remembers.
TEST_F(PaidRoundsTest, PayEachOfManyResultsOnce) {
    player.SetChips(50'000);
    const auto result = New<EndOfGameMessage>();
    result->Connected = true;
    result->NumberOfDaubs = result->NumberOfCards = 1;
    result->BoardLoot = {{.Type = LootType::Resource,
                          .Proto = GameContent<ProtoResource>("resources.stamina"),
                          .Amount = FixedPointNumber(1000)}};
    std::vector<std::string> results;
    for (int32_t round = 1; round <= 101; ++round) {
        const auto start = player.NewStart("hall", 1);
        player.Do(start);
        result->Ticket = player.Ticket();
        result->BetLevel = start->BetLevel;
        result->RoomData.RoomProto = start->Proto;
        results.push_back(Serialization::SerializationUtil::SerializeToBase64(result));
    }
    player.Award(results);
    const int32_t chips = player.Chips();
    EXPECT_GT(chips, 50'000);
    player.Do(New<AwardLootCmd>());
    EXPECT_EQ(player.Chips(), chips);
    EXPECT_EQ(player.SendAndCompare(), "");
}

// A player who loses the connection while joining pays nothing. The limit is ten rounds a day, because players could
// also leave on purpose to find better cards.
TEST_F(PaidRoundsTest, ChargeAPlayerWhoLeavesMoreThanTenADay) {
    for (int32_t seen = 1; seen <= 12; ++seen) {
        player.Do(player.NewStart("hall", 1));
        player.sessionID = std::to_string(seen);
        player.Play(2, [] { return false; });
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        EXPECT_EQ(player.Chips(), seen <= 10 ? 5000 : 5000 - 200 * (seen - 10)) << seen;
    }
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, WaitUntilThePlayerCanAffordTheBet) {
    player.Do(player.NewStart("hall", 2));
    player.sessionID = "room 1";
    player.Play(2);
    player.round->SetConnected();
    player.SetChips(399);
    const std::string won = player.ResultOf(player.round);
    player.Award({won});
    EXPECT_EQ(player.Chips(), 399);
    EXPECT_THAT(deleted, ElementsAre());
    player.StartAndPay(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    player.Award({won, player.ResultOf(player.round)});
    EXPECT_THAT(deleted, ElementsAre("m1", "m0")) << "the winnings of the second round must pay for the first";
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, PayAResultThatArrivesAfterALaterOne) {
    player.StartAndPay(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    const std::string late = player.ResultOf(player.round);
    player.AdvanceClock(TimeSpan::FromDays(4));
    player.StartAndPay(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    player.Award({player.ResultOf(player.round)});
    const int32_t before = player.Chips();
    player.Award({late});
    EXPECT_GT(player.Chips(), before);
}

TEST_F(PaidRoundsTest, PayEachRoundOfTheSameSession) {
    player.OpenAllRooms();
    std::vector<std::string> results;
    for (const char* room : {"hall", "kitchen"}) {
        player.Do(player.NewStart(room, 1));
        player.Do(New<StartGameSessionCmd>("evening"));
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    EXPECT_EQ(AwardAndCountPaid(results), 2);
    EXPECT_EQ(sim.GameSessionsCount(), 0);
}

// A share of the bet goes into the piggy bank, but only once the round is settled. Otherwise, players could empty the
// piggy bank and then get a refund for a round that they never played.
TEST_F(PaidRoundsTest, FillThePiggyBankOnlyWhenPlayed) {
    player.OpenAllRooms();
    sim.Process([&] {
        sim.EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.pancake_day"), "today");
    });
    player.OpenAllRooms(); // copies the running event to the server's state
    const Ref<ScheduledEvent> event = sim.EventScheduler()->GetActiveBonusRoundEvent();
    ASSERT_TRUE(event);
    for (const bool reachesTheRoom : {false, true}) {
        player.StartAndPay(player.NewStart("kitchen", 2));
        player.Play(2);
        if (reachesTheRoom) player.round->SetConnected();
        EXPECT_EQ(event->BonusRoundPiggyLoot().Count(), 0);
        player.Award({player.ResultOf(player.round)});
    }
    EXPECT_EQ(event->BonusRoundPiggyLoot().At({0, "sticker_collections.pancakes"}), 200);
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, GiveClubMembersBallsForClubBingo) {
    const auto play = [&] {
        player.StartAndPay(player.NewStart("london", 2));
        player.Play(2);
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        EXPECT_EQ(player.SendAndCompare(), "");
        return player.AmountOf(IDs::Resources::ClubZidorBall);
    };
    player.JoinClub(Guild::MemberRank::Pending);
    EXPECT_EQ(play(), 0);
    player.JoinClub(Guild::MemberRank::Member);
    const int32_t balls = play();
    EXPECT_GT(balls, 0);
    player.Do(New<ClubZidorCallBallCmd>(Array<ClubZidorBall>{{7, 42}}));
    EXPECT_EQ(player.AmountOf(IDs::Resources::ClubZidorBall), balls - 1);
    EXPECT_EQ(player.SendAndCompare(), "");
}

TEST_F(PaidRoundsTest, DontStartWithInvalidChoices) {
    const auto isRefused = [&](const auto& change) {
        const auto start = player.NewStart("london", 2);
        change(*start);
        player.Do(start);
        return !player.client.store->Contains(ZidorSimDTO::PID);
    };
    const auto firework = GameContent<ProtoPowerup>("power_ups.firework");
    const auto kitchen = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.kitchen");
    EXPECT_TRUE(isRefused([](auto& start) { start.NumCards = 3; }));
    EXPECT_TRUE(isRefused([](auto& start) { start.NumCards = 1 << 30; }));
    EXPECT_TRUE(isRefused([&](auto& start) { start.BetLevel = kitchen->BetLevels[0]; }));
    EXPECT_TRUE(isRefused([](auto& start) { start.Proto = {}; }));
    EXPECT_TRUE(isRefused([&](auto& start) { start.Powerups = {firework}; }));
    // New players haven't unlocked the following choices yet.
    EXPECT_TRUE(isRefused([](auto& start) { start.BetLevel = start.Proto->BetLevels.back(); }));
    EXPECT_TRUE(isRefused([](auto& start) { start.NumCards = 4; }));
    const auto goTo = [](auto& start, const Ref<Proto::ProtoZidorRoom>& room) {
        start.Proto = room;
        start.BetLevel = room->BetLevels[0];
    };
    const auto paris = GameContent<Proto::ProtoZidorRoom>("zidor_rooms.paris");
    EXPECT_TRUE(isRefused([&](auto& start) { goTo(start, kitchen); }));
    EXPECT_TRUE(isRefused([&](auto& start) { goTo(start, paris); }));
    EXPECT_TRUE(isRefused([&](auto& start) { start = *player.NewStart("paris", 1); }));
    player.Do(New<StartGameSessionCmd>("none")); // refused, because no round was started
    EXPECT_EQ(player.Chips(), 5000);
    EXPECT_EQ(sim.GameSessionsCount(), 0);

    auto start = player.NewStart("london", 2);
    const auto roll = New<RollPowerupBundleCmd>();
    roll->ZidorRoomProtoRef = start->Proto;
    roll->AdventurePointRef = start->AdventurePoint;
    roll->NumCards = 2;
    const auto draw = [&] {
        player.Do(roll);
        start = player.NewStart("london", 2); // a new command, because the previous one hasn't been sent yet
        const auto& room = *start->AdventurePoint.Instance()->ActiveZidorRooms.At(start->Proto);
        start->Powerups = room.RoomPowerups->GetPowerupsBundles(2, true).at(0)->Powerups;
    };
    draw();
    EXPECT_TRUE(isRefused([&](auto& other) { other.Powerups = {firework}; }))
        << "powerups that the player hasn't rolled must be refused";
    const auto tryToStart = [&] {
        player.Do(New<EndZidorGameCmd>());
        player.Do(start);
        return player.client.store->Contains(ZidorSimDTO::PID);
    };
    EXPECT_TRUE(tryToStart());
    player.Do(New<StartGameSessionCmd>("room 1"));
    EXPECT_FALSE(tryToStart()) << "rolled powerups must be refused in a second round";
    draw();
    std::vector<std::string> results;
    for (int32_t round = 0; round < 2; ++round) { // both rounds are played before the player pays
        EXPECT_TRUE(tryToStart());
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    EXPECT_EQ(AwardAndCountPaid(results), 1)
        << "the second round mustn't pay, because it reused the powerups of the first";
}

// An update may make older results unreadable.
TEST_F(PaidRoundsTest, ReturnTheBetIfTheResultIsUnreadable) {
    player.StartAndPay(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    const std::string result = player.ResultOf(player.round);
    player.StartAndPay(player.NewStart("hall", 2));
    player.Award({"AAAA", "AAAA"});
    EXPECT_EQ(player.Chips(), 4800);
    player.Award({"AAAA", result});
    EXPECT_GT(player.Chips(), 4800);
    EXPECT_THAT(deleted, ElementsAre("m0", "m1"));
    EXPECT_EQ(player.SendAndCompare(), "");
}

// Plays 40 rounds in the first room. The player misses one ball in twenty.
TEST_F(PaidRoundsTest, PayAnAttentivePlayerALittleMoreThanTheBet) {
    LCGRandom luck(3);
    int64_t bets = 0;
    const int32_t before = player.Chips();
    for (int32_t round = 0; round < 40; ++round) {
        const auto start = player.NewStart("london", 2);
        const int32_t bet = start->NumCards * start->BetLevel->BetAmount;
        ASSERT_GE(player.Chips(), bet) << "round " << round;
        bets += bet;
        player.StartAndPay(start);
        player.Play(start->Proto->MaxPlayers - 1, [&] { return luck.Range(1, 20) > 1; });
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
    }
    const int64_t won = player.Chips() - before + bets;
    EXPECT_GT(won, bets);
    EXPECT_LT(won, bets * 2);
}

// With any seed, a new player who misses one ball in ten gets a sticker within three rounds, and a star within ten.
TEST(FirstEveningTest, GivesNewPlayersStickersAndAStar) {
    for (int64_t seed = 1; seed <= 5; ++seed) {
        SCOPED_TRACE(seed);
        PaidRounds newcomer(seed);
        LCGRandom luck(seed);
        const auto london =
            newcomer.sim->AdventureManager()->GetAdventurePoints(newcomer.NewStart("london", 1)->Proto)[0];
        for (int32_t round = 1; london->Stars == 0; ++round) {
            ASSERT_LE(round, 10);
            const auto start = newcomer.NewStart("london", round == 1 ? 1 : 2);
            newcomer.StartAndPay(start);
            newcomer.Play(start->Proto->MaxPlayers - 1, [&] { return luck.Range(1, 10) > 1; });
            newcomer.round->SetConnected();
            newcomer.Award({newcomer.ResultOf(newcomer.round)});
            const auto collection = london->CurrentStickerCollection();
            if (round == 3) EXPECT_GT(collection->GetCompletionProgress(newcomer.sim).Collected, 0);
            if (collection->IsCollectionCompleted(newcomer.sim))
                newcomer.Do(New<ClaimStickerCollectionCmd>(collection));
        }
    }
}

// Starting a round doesn't count: the player may be unable to pay, or leave before a room is found.
TEST_F(PaidRoundsTest, CountInStatisticsOnlyIfPaid) {
    player.OpenAllRooms(50);
    player.SetChips(0);
    const auto start = player.NewStart("kitchen", 1);
    start->BetLevel = start->Proto->BetLevels.back();
    start->Offline = true;
    const auto games = [&](const char* stat) {
        const auto* item = sim.Stats()->Stats().Find(stat);
        return item ? item->Value : 0;
    };
    for (int32_t round = 0; round < 100; ++round) player.Do(start);
    EXPECT_EQ(games("ltv_play_zidor"), 0);
    for (const QuestData& each : sim.QuestManager()->ActiveQuests())
        if (each.Quest->Proto()->ProtoName() == "high_roller") player.Do(New<ClaimQuestRewardsCmd>(each.Quest));
    EXPECT_EQ(player.Chips(), 0);
    player.SetChips(2000);
    player.StartAndPay(start);
    EXPECT_EQ(games("ltv_play_zidor"), 1);
    EXPECT_EQ(games("ltv_play_zidor_max_bet"), 1);
    EXPECT_EQ(player.SendAndCompare(), "");
}

// Plays up to 100 rounds. The room, the number of cards and the player's attention are random.
TEST_F(PaidRoundsTest, LogNoErrorsAndKeepClientAndServerAlike) {
    const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
    const auto before = std::exchange(QzLogger::DefaultLogger, logger);
    LCGRandom luck(5);
    player.OpenAllRooms();
    int32_t played = 0;
    for (int32_t round = 0; round < 100 && !HasFailure(); ++round) {
        player.AdvanceClock(TimeSpan::FromSeconds(luck.Range(1, 600)));
        if (player.Chips() < 100) player.SetChips(1000);
        const auto start = player.NewStart(std::array{"london", "paris", "kitchen"}[luck.Range(0, 2)],
                                           std::array{1, 2, 4}[luck.Range(0, 2)]);
        while (start->NumCards * start->BetLevel->BetAmount > player.Chips() && start->NumCards > 1)
            start->NumCards /= 2;
        if (start->BetLevel->BetAmount > player.Chips()) continue;
        player.Do(New<PlayerSelectedZidorCardsCmd>());
        player.StartAndPay(start);
        const int32_t attention = luck.Range(20, 100);
        player.Play(luck.Range(2, 5), [&] { return luck.Range(1, 100) <= attention; });
        if (luck.Range(1, 10) > 1) player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        player.Do(New<EndZidorGameCmd>());
        EXPECT_EQ(player.SendAndCompare(), "") << "round " << round;
        ++played;
    }
    QzLogger::DefaultLogger = before;
    EXPECT_EQ(logger->GetFullLogText(10'000), "");
    EXPECT_GT(played, 50); // rounds are skipped if the player can't afford the bet
    EXPECT_EQ(sim.Stats()->Stats().At("ltv_play_zidor").Value, played);
    EXPECT_GT(sim.Player()->Level(), 3);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
