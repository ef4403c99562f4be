#include "game/zidor/RoundWorld.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/room/MatchmakingStatus.h"
#include "game/zidor/room/bots/FakeNameGenerator.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Vintrel::Sim::ZidorSim {
namespace {

using testing::ElementsAre;

// Records the names of the commands that the room broadcasts.
class Listener final : public Object, public IRoomListener {
public:
    void HandleBroadcast(RoomCommands::Command& command) override { broadcasts.push_back(command.GetType().Name()); }
    std::vector<std::string_view> broadcasts;
};

struct RoomTest : testing::Test {
    RoundWorld world;
    Ref<ZidorRoomSim> room = NewRoom("hall");

    Ref<ZidorRoomSim> NewRoom(const std::string& name, const Ref<ProtoScriptedZidorGame>& script = {}) {
        Ref<ZidorRoomSim> made = world.builder->CreateRoom(*RoundWorld::NewRound(1, name), script);
        made->InitiateCommands = true;
        return made;
    }
    template<class T> Ref<T> Send(int64_t qzid, Ref<T> command = New<T>()) {
        command->QzID = qzid;
        command->CommandTime = room->CommandTime();
        room->HandleCommand(*command);
        return command;
    }
    Ref<RoomCommands::Join> Join(int64_t qzid, int32_t cards, const std::string& name = "") {
        const auto join = New<RoomCommands::Join>();
        join->CardCount = cards;
        join->PlayerName = name;
        return Send(qzid, join);
    }
    Ref<RoomCommands::Leave> Leave(int64_t qzid) { return Send<RoomCommands::Leave>(qzid); }
    // Returns the place of the bingo, or 0 if the room refuses it.
    int32_t CallBingo(int64_t qzid) { return Send<RoomCommands::CallZidor>(qzid)->Event.Rank; }
};

TEST_F(RoomTest, CallsABallEachInterval) {
    EXPECT_EQ(room->GetBallsCalled(world.Now()), 0);
    EXPECT_EQ(room->RoundEndTime(), SimTime::MaxValue);
    Join(1, 2);
    const int64_t start = room->RoundStartTime().Ticks();
    const auto calledAfter = [&](int64_t milliseconds, int64_t ticks = 0) {
        return room->GetBallsCalled(SimTime::FromFrame(start + TimeSpan::FromMilliseconds(milliseconds).ticks + ticks));
    };
    EXPECT_EQ(calledAfter(0, -1), 0);
    EXPECT_EQ(calledAfter(0), 1);
    EXPECT_EQ(calledAfter(500, -1), 1);
    EXPECT_EQ(calledAfter(500), 2);
    EXPECT_EQ(calledAfter(1'000'000), 75);
    EXPECT_TRUE(room->WasBallCalled(room->GetBallCallTime(1), room->Balls()[1]));
    EXPECT_FALSE(room->WasBallCalled(room->GetBallCallTime(0), room->Balls()[1]));

    // The round ends one interval and two seconds after the last ball is called.
    const TimeSpan end = TimeSpan::FromMilliseconds(10'000 + 75 * 500 + 2000);
    EXPECT_EQ(room->RoundEndTime(), world.At(end));
    world.AdvanceTime(end - TimeSpan{1});
    EXPECT_FALSE(room->IsRoundOver());
    world.AdvanceTime(TimeSpan{1});
    EXPECT_TRUE(room->IsRoundOver());
}

TEST_F(RoomTest, RoundStartsWhenAllExpectedPlayersHaveJoined) {
    room->SetExpectedPlayerCount(2);
    Join(1, 1);
    EXPECT_FALSE(room->HasRoundStart());
    world.AdvanceTime(TimeSpan::FromSeconds(4));
    Join(2, 1);
    EXPECT_EQ(room->RoundStartTime(), world.At(TimeSpan::FromSeconds(14)));
    world.AdvanceTime(TimeSpan::FromSeconds(1));
    Join(3, 1); // doesn't affect the scheduled start
    EXPECT_EQ(room->RoundStartTime(), world.At(TimeSpan::FromSeconds(14)));

    room = NewRoom("hall");
    room->SetExpectedPlayerCount(9);
    Join(1, 1);
    world.AdvanceTime(TimeSpan::FromSeconds(60));
    room->SetExpectedPlayerCount(1); // the round is overdue, so it starts immediately
    EXPECT_EQ(room->RoundStartTime(), room->CommandTime());
}

TEST_F(RoomTest, NumberOfBingosDependsOnTheCardsInPlay) {
    EXPECT_EQ(Join(1, 2, "Ann")->Event.TotalBingos, 1);
    EXPECT_EQ(Join(2, 3)->Event.TotalBingos, 3);
    EXPECT_EQ(Join(1, 2, "Bea")->Event.PlayerCount, 0); // the same player with another name
    EXPECT_EQ(Join(1, 4)->Event.PlayerCardCount, 7);
    EXPECT_EQ(Leave(2)->Event.TotalBingos, 2);
    EXPECT_EQ(Leave(2)->Event.PlayerCount, 0);
    world.AdvanceTime(TimeSpan::FromSeconds(10)); // once the round has begun, leaving doesn't reduce the bingos
    EXPECT_EQ(Leave(1)->Event.TotalBingos, 2);
}

TEST_F(RoomTest, RanksPlayersByValueThenByEarliestBingo) {
    Join(1, 2), Join(2, 1), Join(3, 1), Join(4, 1);
    EXPECT_EQ(CallBingo(5), 0); // a player who hasn't joined
    EXPECT_EQ(CallBingo(2), 1);
    EXPECT_EQ(CallBingo(1), 2);
    EXPECT_EQ(CallBingo(2), 3);
    EXPECT_EQ(CallBingo(3), 0);
    EXPECT_EQ(room->RemainingBingos(), 0);
    for (const auto& [qzid, value] :
         std::vector<std::pair<int64_t, int32_t>>{{1, 70}, {2, 70}, {3, 70}, {4, 90}, {9, 99}})
        room->SetPlayerRankValue(qzid, value);
    const auto rank = [this] {
        std::vector<int64_t> ranking;
        for (const RankedPlayer& each : room->GetEndOfGameData(nullptr).TopPlayers) ranking.push_back(each.Player.QzID);
        return ranking;
    };
    EXPECT_THAT(rank(), ElementsAre(4, 2, 1)); // ties go to the earlier bingo; player 9 never joined
    room->SetPlayerRankValue(3, 80);           // late values still count
    EXPECT_THAT(rank(), ElementsAre(4, 3, 2));
    EXPECT_TRUE(room->GetEndOfGameData(nullptr).SessionID.empty());
    room->SetSessionID("s1");
    EXPECT_EQ(room->GetEndOfGameData(nullptr).SessionID, "s1");
}

// If the room kept calling balls, players could stay after the last bingo and be paid for further daubs.
TEST_F(RoomTest, CallsNoBallAfterTheLastBingo) {
    Join(1, 2);
    world.AdvanceTime(TimeSpan::FromSeconds(11));
    EXPECT_EQ(CallBingo(1), 1);
    EXPECT_EQ(room->RemainingBingos(), 0);
    world.AdvanceTime(TimeSpan::FromSeconds(20));
    EXPECT_TRUE(room->WasBallCalled(world.Now(), room->Balls()[0]));
    EXPECT_FALSE(room->WasBallCalled(world.Now(), room->Balls()[20]));
}

TEST_F(RoomTest, BroadcastsCommandsToListeners) {
    const auto listener = New<Listener>();
    room->AddListener(listener);
    CallBingo(5);
    Send<RoomCommands::Command>(1); // a command that does nothing
    Join(1, 1);
    EXPECT_THAT(listener->broadcasts, ElementsAre("CallZidor", "Join"));
    room->RemoveListener(listener);
    Leave(1);
    EXPECT_EQ(listener->broadcasts.size(), 2u);
}

TEST_F(RoomTest, FollowerAppliesTheCommandsOfAnotherRoom) {
    const Ref<ZidorRoomSim> follower = NewRoom("hall");
    follower->InitiateCommands = false;
    world.AdvanceTime(TimeSpan::FromSeconds(3));
    const Ref<RoomCommands::Join> join = Join(1, 5);
    follower->HandleCommand(*join);
    EXPECT_EQ(follower->Now(), world.Now());
    EXPECT_EQ(join->Event.RemainingBingos, 3);
    EXPECT_FALSE(follower->SetRemainingBingos(*join));
    CallBingo(1); // the follower doesn't receive this bingo

    const auto refresh = Send<RoomCommands::Refresh>(1);
    EXPECT_TRUE(follower->SetRemainingBingos(*refresh));
    follower->HandleCommand(*refresh);
    EXPECT_EQ(follower->CalledZidorCount(), 1);
    EXPECT_EQ(follower->RemainingBingos(), 2);
    EXPECT_THROW(follower->CreateBot(world.Now()), InvalidOperationException);
}

TEST_F(RoomTest, ScriptDeterminesBallsAndBingos) {
    const auto script = GameContent<ProtoScriptedZidorGame>("scripted_zidor_games.first_round");
    room = NewRoom("hall", script);
    EXPECT_EQ(Array<int32_t>(room->Balls().begin(), room->Balls().end()), script->ZidorBalls);
    EXPECT_FALSE(room->WasBallPowerball(script->ZidorBalls[0]));
    EXPECT_EQ(Join(1, 4)->Event.TotalBingos, script->TotalBingos);
}

// Bots.

TEST_F(RoomTest, BotsJoinCallBingosAndLeave) {
    room->SeedBots(7);
    room->CreateBot(world.Now()); // the bot joins immediately, which starts the round
    EXPECT_EQ(room->CreateBot(world.At(TimeSpan::FromSeconds(30))), -101);
    EXPECT_EQ(room->GetNextBotUpdateTime(), world.At(TimeSpan::FromSeconds(30)));
    EXPECT_EQ(room->TotalBingos(), 1);
    while (!room->IsRoundOver()) {
        world.AdvanceTime(cTenthOfASecond);
        room->RunBots(world.Now());
    }
    EXPECT_EQ(room->CalledZidorCount(), 1);
    EXPECT_EQ(room->GetNextBotUpdateTime(), SimTime::MaxValue); // all bots have left
    EXPECT_EQ(room->GetEndOfGameData(nullptr).TopPlayers.at(0).Player.QzID, -100);
}

TEST_F(RoomTest, LateBotCallsItsFirstBingoAfterJoining) {
    Join(1, 10);
    world.AdvanceTime(TimeSpan::FromSeconds(40)); // most balls have been called
    room->SeedBots(7);
    room->RunBots(world.Now());
    room->CreateBot(world.Now());
    EXPECT_EQ(room->GetNextBotUpdateTime(), world.At(TimeSpan::FromSeconds(41)));
}

TEST(FakeNameGeneratorTest, GeneratesPlausibleNames) {
    LCGRandomAdapter random(New<LCGRandom>(5));
    std::vector<std::string> names;
    for (int32_t i = 0; i < 5; ++i) names.push_back(FakeNameGenerator::Generate(random));
    EXPECT_THAT(names, ElementsAre("Xx_chibiclown80_xX", "Ultraalpaca42", "PICOPrince69", "ZOMBIEClown43", "LilTIGER"));
}

TEST(MatchmakingStatusTest, ReadsTheAddressOfTheRoom) {
    const auto read = [](const char* json) { return MatchmakingStatusExternalView(JsonValue::Parse(json)); };
    const auto found =
        read(R"({"status": "COMPLETED", "connection": {"credentials": "c", "ip": "::1", "port": 7777}})");
    EXPECT_EQ(found.Status + found.PlayerSessionID + found.IPAddress + found.Session, "COMPLETEDc::1");
    EXPECT_EQ(found.Port, 7777);
    EXPECT_EQ(read(R"({"status": "SEARCHING"})").Port, 0);
    EXPECT_THROW(read(R"({"connection": {}})"), InvalidCastException);
    EXPECT_EQ(MatchmakingStatusExternalView().Status, "NONE");
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim
