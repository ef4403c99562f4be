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
    // With these random numbers, the first round has the same seed as in other tests: RoundWorld::cSeed.
    PaidRounds player{-8652975856154528191};
    MetaSimulation& sim = *player.sim;
    Subscriber events;
    std::vector<std::string> deleted; // the results in the last request to delete messages

    PaidRoundsTest() {
        events.SubscribeGlobal(sim.EventDispatcher(),
                               [this](const RequestDeleteMessages& request) { deleted = request.MessageIds; });
    }
    int32_t CountPaid(const std::vector<std::string>& results) {
        int32_t paid = 0;
        Subscriber reports;
        reports.SubscribeGlobal(sim.EventDispatcher(), [&](const RewardsReportGenerated&) { ++paid; });
        player.Award(results);
        return paid;
    }
};

TEST_F(PaidRoundsTest, GoFromTheWalletToTheWallet) {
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
    player.Award({result, result}); // the result is there twice, and pays once
    EXPECT_EQ(player.Chips(), 11550);
    player.Do(New<EndZidorGameCmd>());
    EXPECT_EQ(player.Send(), "");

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

TEST_F(PaidRoundsTest, PayOnceAlsoToAPlayerWhoFoundNoRoomAtFirst) {
    player.Do(player.NewStart("hall", 2));
    player.Start(player.NewStart("hall", 2));
    player.Play(2);
    player.round->SetConnected();
    const std::string result = player.ResultOf(player.round);
    EXPECT_EQ(CountPaid({result, result}), 1);
    EXPECT_THAT(deleted, ElementsAre("m0", "m1"));
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, GiveTheBetBackToAPlayerWhoNeverReachedTheRoom) {
    player.Start(player.NewStart("hall", 2));
    player.Play(2);
    player.Award({player.ResultOf(player.round)});
    EXPECT_EQ(player.Chips(), 5000);
    EXPECT_EQ(player.Send(), "");
}

// The server may hear first that the player has paid, or that the room has broken down.
TEST_F(PaidRoundsTest, GiveTheBetBackOnce) {
    int32_t refunds = 0;
    events.SubscribeGlobal(sim.EventDispatcher(), [&](const RoundRefundedEvent&) { ++refunds; });
    for (const bool paysFirst : {true, false}) {
        const auto pay = [&] { player.Do(New<StartGameSessionCmd>("a room")); };
        player.Do(player.NewStart("hall", 2));
        if (paysFirst) pay();
        player.Play(2);
        const std::string lost = player.ResultOf(player.round);
        player.Award({lost, lost});
        pay(); // too late, or for the second time
        EXPECT_EQ(player.Chips(), 5000);
        EXPECT_EQ(refunds, 1);
        EXPECT_EQ(player.Send(), "");
    }
}

TEST_F(PaidRoundsTest, GiveTheBetBackAfterAScriptedOneThatBrokeOff) {
    const auto start = player.NewStart("london", 1);
    const auto mark = New<MarkScriptedGameInProgressCmd>();
    mark->ProtoScriptedGame = start->Proto->ScriptedZidorGames.at(0);
    for (const bool isLocal : {true, false}) { // no refund for a round with others: the player may have lost it
        start->Offline = isLocal;
        player.Start(start);
        player.Do(mark);
        for (int32_t session = 0; session < 2; ++session) {
            sim.StartSession({});
            EXPECT_EQ(player.Chips(), isLocal ? 5000 : 4800);
        }
    }
}

TEST_F(PaidRoundsTest, GiveBackDrawnPowerupsWithTheBet) {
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
    for (int32_t full = 0; full < 3; ++full) { // at first, no room is found for the player
        player.Do(start);
        player.Do(New<EndZidorGameCmd>());
    }
    player.Start(start);
    EXPECT_TRUE(drawn().empty());
    player.Do(roll);
    EXPECT_EQ(player.Has(IDs::Resources::Diamonds), 19) << "or each round that is never reached brings a free draw";
    player.Play(2);
    const std::string lost = player.ResultOf(player.round); // without SetConnected(): the player never reached the room
    player.Award({lost, lost});
    EXPECT_EQ(player.Chips(), 5000);
    ASSERT_EQ(drawn().size(), 2u);
    EXPECT_EQ(drawn()[1]->Powerups, start->Powerups);
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, DontEnlargeTheStateWithEachStart) {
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
        const size_t some = sizeAfter(25, areLocal, false);
        EXPECT_LT(sizeAfter(100, areLocal, false), some + 100);
    }
    const size_t some = sizeAfter(25, true, true);
    EXPECT_LT(sizeAfter(100, true, true), some + 100);
}

// The player has lost a round with others, and claims that it was a scripted one. Only the bet of the scripted round,
// which was started later, is given back.
TEST_F(PaidRoundsTest, GiveNoBetBackThatHasLost) {
    player.Start(player.NewStart("london", 2));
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

// Players can't save the price by waiting to see who wins, or by paying for a cheaper round that was started in the
// meantime.
TEST_F(PaidRoundsTest, TakeTheirPriceFromAPlayerWhoHasntPaidIt) {
    const auto dear = player.NewStart("hall", 2);
    for (const char* paid : {"nothing", "for fewer cards", "a lower bet"}) {
        SCOPED_TRACE(paid);
        const int32_t before = player.Chips();
        dear->BetLevel = dear->Proto->BetLevels[*paid == 'a'];
        player.Do(dear);
        player.sessionID = paid;
        player.Play(2, [balls = 0]() mutable { return ++balls < 10; }); // too few for a bingo
        player.round->SetConnected();
        int32_t price = 2 * dear->BetLevel->BetAmount;
        if (*paid != 'n') {
            const auto other = player.NewStart("hall", *paid == 'a' ? 2 : 1);
            player.Do(other);
            player.Do(New<StartGameSessionCmd>(paid));
            price += other->NumCards * other->BetLevel->BetAmount;
        }
        const std::string lost = player.ResultOf(player.round);
        player.Award({lost, lost});
        EXPECT_EQ(player.Chips(), before - price + player.round->GetPlayerRankValue());
        EXPECT_EQ(sim.Stats()->Stats().At("won_first_place").Value, 0) << "nobody has a bingo yet";
    }
    const int32_t before = player.Chips();
    player.Do(dear);
    player.sessionID = "lost while the player came in";
    player.Play(2, [] { return false; });
    player.round->SetConnected();
    player.Award({player.ResultOf(player.round)});
    EXPECT_EQ(player.Chips(), before) << "a player who has daubed nothing pays nothing";
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, PayAlsoAfterTheEventThatBroughtTheirRoom) {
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
        player.Do(start); // the game breaks off before it can pay
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    player.Pass(TimeSpan::FromHours(2));
    EXPECT_EQ(CountPaid({results[0]}), 1);
    EXPECT_FALSE(rooms.Contains(start->Proto));
    EXPECT_EQ(player.Send(), "");
    sim.Process([&] { sim.Stats()->ReportStat({"daily_unplayed_rounds", 10}); });
    player.OpenAllRooms();
    EXPECT_EQ(CountPaid({results[1]}), 0) << "or the same powerups would serve for any number of rounds";
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, TakeTheirPriceHoweverManyAPlayerOwes) {
    player.SetChips(50'000);
    std::vector<std::string> results;
    for (int32_t round = 1; round <= 25; ++round) {
        player.Do(player.NewStart("hall", 1));
        player.Play(2, [balls = 0]() mutable { return ++balls < 20; });
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    player.Award(results);
    EXPECT_EQ(sim.Stats()->Stats().At("ltv_play_zidor").Value, 25) << "which counts those that are paid";
}

// There are more results than the game remembers as paid.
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
    EXPECT_EQ(player.Send(), "");
}

// A player whose connection breaks while joining pays nothing, but one who leaves again and again to find the best
// cards does.
TEST_F(PaidRoundsTest, TakeTheirPriceFromAPlayerWhoLeavesOneAfterTheOther) {
    for (int32_t seen = 1; seen <= 12; ++seen) {
        player.Do(player.NewStart("hall", 1));
        player.sessionID = std::to_string(seen);
        player.Play(2, [] { return false; });
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        EXPECT_EQ(player.Chips(), seen <= 10 ? 5000 : 5000 - 200 * (seen - 10)) << seen;
    }
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, WaitForPlayersWhoCantPayThem) {
    player.Do(player.NewStart("hall", 2));
    player.sessionID = "room 1";
    player.Play(2);
    player.round->SetConnected();
    player.SetChips(399);
    const std::string won = player.ResultOf(player.round);
    player.Award({won});
    EXPECT_EQ(player.Chips(), 399);
    EXPECT_THAT(deleted, ElementsAre());
    player.Start(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    player.Award({won, player.ResultOf(player.round)});
    EXPECT_THAT(deleted, ElementsAre("m1", "m0")) << "the winnings of one round pay for the other";
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, PayAlsoAfterTheNextOne) {
    player.Start(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    const std::string late = player.ResultOf(player.round);
    player.Pass(TimeSpan::FromDays(4));
    player.Start(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    player.Award({player.ResultOf(player.round)});
    const int32_t before = player.Chips();
    player.Award({late});
    EXPECT_GT(player.Chips(), before);
}

TEST_F(PaidRoundsTest, PayInEachRoomOfTheSameSession) {
    player.OpenAllRooms();
    std::vector<std::string> results;
    for (const char* room : {"hall", "kitchen"}) {
        player.Do(player.NewStart(room, 1));
        player.Do(New<StartGameSessionCmd>("evening"));
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    EXPECT_EQ(CountPaid(results), 2);
    EXPECT_EQ(sim.GameSessionsCount(), 0);
}

// A share of the bet goes into the piggy bank, but only when the round is paid. Otherwise, players could empty the
// piggy bank, and then get back the bet of a round that they never played.
TEST_F(PaidRoundsTest, SaveTheirShareForABonusRoundOnceTheyArePlayed) {
    player.OpenAllRooms();
    sim.Process([&] {
        sim.EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.pancake_day"), "today");
    });
    player.OpenAllRooms(); // copies the running event to the server's state
    const Ref<ScheduledEvent> event = sim.EventScheduler()->GetActiveBonusRoundEvent();
    ASSERT_TRUE(event);
    for (const bool isThere : {false, true}) {
        player.Start(player.NewStart("kitchen", 2));
        player.Play(2);
        if (isThere) player.round->SetConnected();
        EXPECT_EQ(event->BonusRoundPiggyLoot().Count(), 0);
        player.Award({player.ResultOf(player.round)});
    }
    EXPECT_EQ(event->BonusRoundPiggyLoot().At({0, "sticker_collections.pancakes"}), 200);
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, BringMembersOfClubsWhatTheyCallThere) {
    const auto play = [&] {
        player.Start(player.NewStart("london", 2));
        player.Play(2);
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        EXPECT_EQ(player.Send(), "");
        return player.Has(IDs::Resources::ClubZidorBall);
    };
    player.JoinClub(Guild::MemberRank::Pending);
    EXPECT_EQ(play(), 0);
    player.JoinClub(Guild::MemberRank::Member);
    const int32_t balls = play();
    EXPECT_GT(balls, 0);
    player.Do(New<ClubZidorCallBallCmd>(Array<ClubZidorBall>{{7, 42}}));
    EXPECT_EQ(player.Has(IDs::Resources::ClubZidorBall), balls - 1);
    EXPECT_EQ(player.Send(), "");
}

TEST_F(PaidRoundsTest, AreRefusedToAPlayerWhoClaimsTooMuch) {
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
    // A new player hasn't unlocked these yet.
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
    player.Do(New<StartGameSessionCmd>("none")); // without a round
    EXPECT_EQ(player.Chips(), 5000);
    EXPECT_EQ(sim.GameSessionsCount(), 0);

    auto start = player.NewStart("london", 2);
    const auto roll = New<RollPowerupBundleCmd>();
    roll->ZidorRoomProtoRef = start->Proto;
    roll->AdventurePointRef = start->AdventurePoint;
    roll->NumCards = 2;
    const auto draw = [&] {
        player.Do(roll);
        start = player.NewStart("london", 2); // a new command, because the previous one is still to be sent
        const auto& room = *start->AdventurePoint.Instance()->ActiveZidorRooms.At(start->Proto);
        start->Powerups = room.RoomPowerups->GetPowerupsBundles(2, true).at(0)->Powerups;
    };
    draw();
    EXPECT_TRUE(isRefused([&](auto& other) { other.Powerups = {firework}; })) << "the player has drawn others";
    const auto starts = [&] {
        player.Do(New<EndZidorGameCmd>());
        player.Do(start);
        return player.client.store->Contains(ZidorSimDTO::PID);
    };
    EXPECT_TRUE(starts());
    player.Do(New<StartGameSessionCmd>("room 1"));
    EXPECT_FALSE(starts()) << "they serve for one round";
    draw();
    std::vector<std::string> results;
    for (int32_t round = 0; round < 2; ++round) { // played before it is paid for
        EXPECT_TRUE(starts());
        player.Play(2);
        player.round->SetConnected();
        results.push_back(player.ResultOf(player.round));
    }
    EXPECT_EQ(CountPaid(results), 1) << "the second was won with the first one's powerups";
}

// An update may make older results unreadable.
TEST_F(PaidRoundsTest, GiveTheBetBackWhereNobodyCanReadTheResult) {
    player.Start(player.NewStart("hall", 1));
    player.Play(2);
    player.round->SetConnected();
    const std::string result = player.ResultOf(player.round);
    player.Start(player.NewStart("hall", 2));
    player.Award({"AAAA", "AAAA"});
    EXPECT_EQ(player.Chips(), 4800);
    player.Award({"AAAA", result});
    EXPECT_GT(player.Chips(), 4800);
    EXPECT_THAT(deleted, ElementsAre("m0", "m1"));
    EXPECT_EQ(player.Send(), "");
}

// An evening in the first room, with a player who misses one ball in twenty.
TEST_F(PaidRoundsTest, PayAnAttentivePlayerALittleMoreThanTheBet) {
    LCGRandom luck(3);
    int64_t bets = 0;
    const int32_t before = player.Chips();
    for (int32_t round = 0; round < 40; ++round) {
        const auto start = player.NewStart("london", 2);
        const int32_t bet = start->NumCards * start->BetLevel->BetAmount;
        ASSERT_GE(player.Chips(), bet) << "round " << round;
        bets += bet;
        player.Start(start);
        player.Play(start->Proto->MaxPlayers - 1, [&] { return luck.Range(1, 20) > 1; });
        player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
    }
    const int64_t won = player.Chips() - before + bets;
    EXPECT_GT(won, bets);
    EXPECT_LT(won, bets * 2);
}

// With any seed, a new player gets a sticker within three rounds, and a star within half an hour. The player misses one
// ball in ten.
TEST(FirstEveningTest, BringsStickersAndAStar) {
    for (int64_t seed = 1; seed <= 5; ++seed) {
        SCOPED_TRACE(seed);
        PaidRounds newcomer(seed);
        LCGRandom luck(seed);
        const auto london =
            newcomer.sim->AdventureManager()->GetAdventurePoints(newcomer.NewStart("london", 1)->Proto)[0];
        for (int32_t round = 1; london->Stars == 0; ++round) {
            ASSERT_LE(round, 10);
            const auto start = newcomer.NewStart("london", round == 1 ? 1 : 2);
            newcomer.Start(start);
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

// A player who can't pay, or leaves before there is a room, hasn't played.
TEST_F(PaidRoundsTest, CountOncePaid) {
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
    player.Start(start);
    EXPECT_EQ(games("ltv_play_zidor"), 1);
    EXPECT_EQ(games("ltv_play_zidor_max_bet"), 1);
    EXPECT_EQ(player.Send(), "");
}

// Plays 100 rounds in random rooms, with random numbers of cards, by attentive and inattentive players.
TEST_F(PaidRoundsTest, NeverFailAndLeaveClientAndServerAlike) {
    const auto logger = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
    const auto before = std::exchange(QzLogger::DefaultLogger, logger);
    LCGRandom luck(5);
    player.OpenAllRooms();
    int32_t played = 0;
    for (int32_t round = 0; round < 100 && !HasFailure(); ++round) {
        player.Pass(TimeSpan::FromSeconds(luck.Range(1, 600)));
        if (player.Chips() < 100) player.SetChips(1000);
        const auto start = player.NewStart(std::array{"london", "paris", "kitchen"}[luck.Range(0, 2)],
                                           std::array{1, 2, 4}[luck.Range(0, 2)]);
        while (start->NumCards * start->BetLevel->BetAmount > player.Chips() && start->NumCards > 1)
            start->NumCards /= 2;
        if (start->BetLevel->BetAmount > player.Chips()) continue;
        player.Do(New<PlayerSelectedZidorCardsCmd>());
        player.Start(start);
        const int32_t attention = luck.Range(20, 100);
        player.Play(luck.Range(2, 5), [&] { return luck.Range(1, 100) <= attention; });
        if (luck.Range(1, 10) > 1) player.round->SetConnected();
        player.Award({player.ResultOf(player.round)});
        player.Do(New<EndZidorGameCmd>());
        EXPECT_EQ(player.Send(), "") << "round " << round;
        ++played;
    }
    QzLogger::DefaultLogger = before;
    EXPECT_EQ(logger->GetFullLogText(10'000), "");
    EXPECT_GT(played, 50); // the player often can't afford the bet
    EXPECT_EQ(sim.Stats()->Stats().At("ltv_play_zidor").Value, played);
    EXPECT_GT(sim.Player()->Level(), 3);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
