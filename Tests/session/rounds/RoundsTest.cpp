// Tests whole rounds of bingo, from the bet to the winnings, both offline and in a room over the network.
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/StateComparison.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/events/Publish.h"
#include "engine/device/Files.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/quests/StickerCommands.h"
#include "game/resources/ProtoResource.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/zidor/RoomHost.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/StartGame.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/time/ManualClock.h"
#include "serialization/SerializationUtil.h"
#include "session/rounds/LocalRoom.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using namespace Vintrel::Sim::ZidorSim;
using Testing::HeadlessClient;
using Vintrel::Sim::ZidorSim::ZidorSim;

std::string NewFolder(const std::string& name) {
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

struct RoundsTest : testing::Test {
    static constexpr TimeSpan cFrame = TimeSpan::FromMilliseconds(16);

    explicit RoundsTest(const MultiplayerOptions& options = {.LocalOnly = true, .SaveEndMessage = true})
        : client(clock, false, options, folder) {
        client.frameTime = TimeSpan::Zero;
    }
    void SetUp() override { client.SignInOffline(folder, {{"enable_debug_session", true}, {"collect_state", "data"}}); }

    Ref<StartZidorGameCmd> NewStart(int32_t cards) {
        auto start = New<StartZidorGameCmd>();
        start->Proto =
            client.game.Content->GetByID<Sim::Proto::ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
        start->BetLevel = start->Proto->BetLevels[0];
        start->NumCards = cards;
        start->AdventurePoint = client.sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
        start->Powerups =
            client.game.Content->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->PreselectedPowerups;
        return start;
    }
    // Gives the player the star that is required to play four cards.
    void EarnStar() {
        const auto get = New<DEBUG_GenerateLootCmd>();
        for (const char* sticker : {"resources.sticker_tower", "resources.sticker_bus", "resources.sticker_bus"})
            get->LootDescriptors.push_back(
                {{.Type = LootType::Resource,
                  .Proto = client.game.Content->GetByID<ProtoResource>(ProtoIDGen::FromPath(sticker)),
                  .Amount = FixedPointNumber(1)}});
        EXPECT_TRUE(client.Do(get));
        EXPECT_TRUE(client.Do(New<ClaimStickerCollectionCmd>(client.game.Content->GetByID<ProtoStickerCollection>(
            ProtoIDGen::FromPath("sticker_collections.london_1")))));
    }
    // Runs a frame that takes `time`. The round's time stands still otherwise, so that it doesn't depend on the speed
    // of the threads.
    void PassTime(TimeSpan time = cFrame) {
        client.frameTime = time;
        client.Frame();
        client.frameTime = TimeSpan::Zero;
    }
    // Plays until the round is over. Daubs every called ball, and activates powerups.
    void Play(const std::function<void(int32_t ball)>& afterBall = [](int32_t) {}) {
        const Ref<ZidorSim> round = Round();
        const auto room = [&] { return round->RoomSim(); };
        for (int32_t ball = 0; !room()->IsRoundOver(); PassTime()) {
            games.Update(countBingo);
            if (ball == room()->GetBallsCalled(round->CommandTime())) continue;
            const int32_t number = room()->Balls()[static_cast<size_t>(ball)];
            for (const Ref<ZidorCardData>& card : round->GetZidorCards()) {
                const Ref<SpaceData> space = card->GetSpaceByNumber(number);
                if (!space || !round->IsCheatDaubValid(card->CardIndex(), space->Index()) || room()->IsRoundOver())
                    continue;
                const auto daub = New<DaubSpaceCmd>();
                daub->CardIndex = card->CardIndex();
                daub->Index = space->Index();
                EXPECT_TRUE(client.Do(daub));
            }
            if (round->CanActivatePowerup()) client.Do(New<ActivatePowerupCmd>());
            afterBall(ball++);
        }
    }
    const Ref<ZidorSim> Round() const { return client.game.Round->Sim(); }
    int32_t Chips() const { return client.sim->Resources()->Chips()->Current(); }

    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const std::string folder = NewFolder("rounds");
    HeadlessClient client;
    Testing::StateComparison states{client.game};
    ZidorGameService& games = *client.game.GameService;
    int32_t called = 0; // number of bingos that the player has called
    const std::function<void(const LocalPlayerCalledZidorEvent&)> countBingo =
        [this](const LocalPlayerCalledZidorEvent&) { ++called; };
};

TEST_F(RoundsTest, ArePlayedAndPaidOffline) {
    client.eachFrame = [this] { clock.Advance(cFrame); };
    int32_t owed = 0;
    for (int32_t rounds = 1; rounds <= 3; ++rounds) {
        const int32_t before = Chips();
        ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(2))));
        EXPECT_EQ(Chips(), before - 400);
        RunOfflineZidorRoom(*Round()->RoomSim(), rounds);
        EXPECT_TRUE(client.Do(New<JoinRoomCmd>()));
        Play();
        const std::string session = Round()->RoomSim()->SessionID();
        const int32_t won = Round()->GetPlayerRankValue();
        EXPECT_GT(won, 0);
        client.Await(games.EndGameAsync());
        EXPECT_FALSE(Round());
        EXPECT_FALSE(client.game.Batch->DisableAutoFlush());

        client.eachFrame = nullptr; // stops the clock, so that a slow server can't cause a timeout
        EXPECT_TRUE(client.Await(games.CheckEndOfGameAsync(7, session, TimeSpan::FromSeconds(15))));
        owed += won;
        if (rounds > 1) { // the first round is awarded with the second, as if the game had been closed after it
            EXPECT_TRUE(client.Do(New<AwardLootCmd>()));
            EXPECT_GE(Chips(), before - 400 + std::exchange(owed, 0));
            EXPECT_EQ(client.sim->GameSessionsCount(), 0);
        }
        client.eachFrame = [this] { clock.Advance(cFrame); };
    }
    client.eachFrame = nullptr;
    client.Await(client.game.SendPendingCommandsAsync());
    EXPECT_GE(states.compared, 8);
}

template<class T> std::string Serialized(const T& value) {
    return Serialization::SerializationUtil::SerializeToBase64(value);
}

// Rounds in a room whose host runs in this process. Its answers arrive over a real connection, some frames later.
struct OnlineRoundsTest : RoundsTest {
    using Status = MultiplayerOptions::MatchmakingStatus;

    explicit OnlineRoundsTest(const Ref<Status>& status = New<Status>())
        : RoundsTest({.SaveEndMessage = true, .Hardcoded = status}) {
        client.eachFrame = [this] {
            host.Frame(client.frameTime);
            std::this_thread::sleep_for(std::chrono::microseconds(100)); // lets answers arrive before the round ends
        };
        if (status) *status = Status(FoundRoom());
    }
    JsonObject FoundRoom() const {
        return {{"status", "COMPLETED"},
                {"connection", JsonObject{{"ip", "127.0.0.1"}, {"port", host.Port()}, {"credentials", "seat 3"}}}};
    }
    void ExpectRoomsTime() { // waits until the client's round has the same time as the room
        const auto differs = [&] { return Round()->RoomSim()->CommandTime() != host.Room()->CommandTime(); };
        for (int32_t frames = 0; differs() && frames < 1000; ++frames) games.Update(countBingo), client.Frame();
        EXPECT_FALSE(differs());
    }
    // Waits until the client and the host have handled everything that was sent.
    void Settle() {
        ASSERT_TRUE(client.Await(games.ResyncTimeAsync(5000)));
        games.Update(countBingo);
        client.Do(New<RequestRefreshCmd>()); // completes after all earlier messages from the room have been handled
    }

    RoomHost host{LoadGameContent(Testing::GameFiles(), client.environment), clock};
};

// The connection breaks at ball 2, before the player uses a powerup, and is restored at ball 10. The parameter is
// whether the client notices that the connection is broken.
struct BrokenRoundsTest : OnlineRoundsTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(Noticed, BrokenRoundsTest, testing::Bool());

TEST_P(BrokenRoundsTest, ContinueAfterAReconnect) {
    const bool isNoticed = GetParam();
    const int32_t before = Chips();
    EarnStar();
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(4))));
    const Ref<ZidorSim> mine = Round();
    int32_t rounds = 0; // number of rounds that count for quests
    Subscriber events;
    events.Subscribe(mine, [&](const PlayedZidorGameEvent&) { ++rounds; });
    EXPECT_TRUE(client.Do(New<JoinRoomCmd>()));
    Settle();
    Play([&](int32_t ball) {
        if (ball == 2 && isNoticed) {
            host.CloseConnections();
            while (!games.RequiresReconnect()) client.Frame();
        } else if (ball == 2) {
            host.ForgetConnections();
        } else if (ball == 10) {
            EXPECT_EQ(games.IsConnected(), !isNoticed);
            EXPECT_TRUE(client.Await(games.ReconnectAsync(5000, !isNoticed)));
            EXPECT_TRUE(games.IsConnected());
            games.TryProcessOfflineCommands();
        }
    });
    Settle();
    ASSERT_EQ(host.handshakes.size(), 2u);
    EXPECT_TRUE(host.handshakes[1]->ReconnectAttempt);
    EXPECT_EQ(Round(), mine);
    EXPECT_EQ(rounds, 1);

    const Ref<ZidorSim>& copy = host.Copy();
    EXPECT_EQ(mine->Random()->PeekCurrent(), copy->Random()->PeekCurrent());
    EXPECT_TRUE(Serialized(mine->GetZidorCards()) == Serialized(copy->GetZidorCards()));
    const auto result = New<EndOfGameMessage>(*mine->GetEndOfGameMessageForOffline(mine.Get()));
    const Ref<EndOfGameMessage> decided = copy->GetEndOfGameMessageForOffline(copy.Get());
    result->RoomData = decided->RoomData; // only the host knows all players
    result->Connected = true;             // true in the host's message
    EXPECT_TRUE(Serialized(result) == Serialized(decided));
    EXPECT_EQ(result->ZidorLeaderboardAwards.Count(), called);
    int32_t bingos = 0;
    for (const Ref<ZidorCardData>& card : copy->GetZidorCards()) bingos += card->CalledZidorCount();
    EXPECT_EQ(called, bingos);
    EXPECT_GE(called, 1);

    EXPECT_TRUE(games.IsListening());
    client.Await(games.EndGameAsync());
    EXPECT_FALSE(games.IsListening())
        << "the client must stop listening after the round, so that patches can be applied";
    EXPECT_TRUE(client.Do(New<AwardLootCmd>()));
    EXPECT_GE(Chips(), before - 800 + copy->GetPlayerRankValue());
    client.Await(client.game.SendPendingCommandsAsync());
    EXPECT_GE(states.compared, 4);
}

// The host is asleep during the round, and then receives all of the player's daubs at the same time. Most of them
// arrive after the room's last bingo.
TEST_F(OnlineRoundsTest, DontCountBingosOnceTheRoomHasNoneLeft) {
    EarnStar();
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(4))));
    EXPECT_TRUE(client.Do(New<JoinRoomCmd>()));
    Settle();
    TimeSpan asleep;
    const auto runHost = std::exchange(client.eachFrame, [&] { asleep += client.frameTime; });
    Play();
    EXPECT_EQ(called, 0);
    client.eachFrame = runHost;
    host.Frame(asleep);
    Settle();
    EXPECT_EQ(host.Room()->RemainingBingos(), 0);
    EXPECT_EQ(called, host.Room()->TotalBingos());
}

// As in the game, the screen of the previous round still exists, and calls Update() in each frame.
TEST_F(OnlineRoundsTest, CountAllPlayersWhoJoinAtTheStart) {
    host.bots = 300;
    host.botsComeWithin = TimeSpan::FromSeconds(1);
    client.frameTime = cFrame;
    client.eachFrame = [this, runHost = client.eachFrame] {
        runHost();
        games.Update(countBingo);
    };
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(2))));
    for (int32_t frame = 0; frame < 100; ++frame) client.Frame();
    Settle();
    EXPECT_EQ(Round()->RoomSim()->GetPlayerCounts().PlayerCount, 300);
}

TEST_F(OnlineRoundsTest, AreNeverAheadOfTheRoomAndStopSyncingWhenLeft) {
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(1))));
    const Task<bool> asked = games.ResyncTimeAsync(5000);
    const auto runHost = std::exchange(client.eachFrame, nullptr);
    client.Frame();
    clock.Advance(TimeSpan::FromSeconds(3));
    host.Frame(TimeSpan::FromSeconds(3)); // the host only receives the client's time request now
    client.eachFrame = runHost;
    EXPECT_TRUE(client.Await(asked));
    ExpectRoomsTime();
    clock.Advance(TimeSpan::FromSeconds(3));
    host.Frame(TimeSpan::FromSeconds(3)); // the client's round falls behind, because clients limit the length of frames
    ExpectRoomsTime();

    client.eachFrame = nullptr;
    const Task<bool> askedTooLate = games.ResyncTimeAsync(5000);
    client.Await(games.EndGameAsync());
    for (int32_t frames = 0; frames < 10; ++frames) client.Frame();
    EXPECT_TRUE(askedTooLate.HasEnded()) << "leaving a room must end requests for its time";
}

// If the client were ahead of the room, the room would refuse daubs of balls that it hasn't called yet.
TEST_F(OnlineRoundsTest, AreNotAheadOfTheRoomAfterAReconnect) {
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(1))));
    const Ref<ConnectionState> old = host.Seats().begin()->second.LatestConnection;
    const Task<bool> isBack = games.ReconnectAsync(5000, true);
    const auto runHost = std::exchange(client.eachFrame, nullptr);
    while (host.handshakes.size() < 2) client.Frame(), host.Frame(TimeSpan::Zero);
    clock.Advance(TimeSpan::FromSeconds(3)); // the connection is slow
    const Ref<ZidorRoomSim> before = Round()->RoomSim();
    while (Round()->RoomSim() == before) client.Frame(); // until the client has reconnected and requests the time
    clock.Advance(TimeSpan::FromSeconds(3));
    host.Frame(TimeSpan::FromSeconds(3));
    client.eachFrame = runHost;
    EXPECT_TRUE(client.Await(isBack));
    ExpectRoomsTime();
    EXPECT_TRUE(old->Connection) << "the room mustn't treat a reconnect as leaving";
}

TEST_F(OnlineRoundsTest, ContinueOverASlowConnection) {
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(1))));
    const auto runHost = std::exchange(client.eachFrame, nullptr);
    const Task<bool> asked = games.ResyncTimeAsync(5000);
    clock.Advance(TimeSpan::FromSeconds(3));
    PassTime(TimeSpan::FromSeconds(3));
    const SimTime before = Round()->RoomSim()->CommandTime();
    client.Do(New<JoinRoomCmd>());
    const auto hasJoined = [](ZidorRoomSim& room) { return room.GetPlayerCounts().PlayerCount > 0; };
    while (!hasJoined(*host.Room())) host.Frame(TimeSpan::Zero);
    while (!hasJoined(*Round()->RoomSim())) games.Update(countBingo), client.Frame();
    clock.Advance(TimeSpan::FromSeconds(3)); // the answer to the next time request is late, too
    client.Frame();
    EXPECT_TRUE(asked.HasEnded());
    EXPECT_FALSE(games.RequiresReconnect());
    EXPECT_GE(Round()->RoomSim()->CommandTime(), before) << "the round's time must never go backwards";

    client.eachFrame = runHost;
    ExpectRoomsTime();
    client.eachFrame = nullptr;
    PassTime(TimeSpan::FromMinutes(1)); // as if the phone had been asleep while the room waited
    const Task<bool> askedAgain = games.ResyncTimeAsync(5000);
    clock.Advance(TimeSpan::FromSeconds(3));
    while (!askedAgain.HasEnded()) host.Frame(TimeSpan::Zero), client.Frame();
    EXPECT_LE(Round()->GetElapsedTime(Round()->CommandTime(), host.Room()->CommandTime()), TimeSpan::FromSeconds(3));
}

TEST_F(OnlineRoundsTest, DontBeginIfTheRoomDoesntAnswer) {
    client.eachFrame = [this] { clock.Advance(cFrame); };
    SetUnseenFailureHandler([](const std::exception_ptr&) {}); // ignores the client's failed attempts to connect
    const int32_t before = Chips();
    EXPECT_FALSE(client.Await(games.StartGameAsync(NewStart(1))));
    EXPECT_EQ(Chips(), before);
    EXPECT_FALSE(Round());
    EXPECT_TRUE(client.Await(games.ResyncTimeAsync(100))); // succeeds, because the player isn't in a room
}

TEST(RoundResultsTest, WaitForFindsResultsThatArriveLater) {
    ManualClock clock;
    SynchronizationContext main;
    const SynchronizationContext::Scope scope(main);
    const auto presentation = New<DirectEventDispatcher>();
    const auto sessions = New<MetaSessionProvider>(presentation, false);
    const auto server = New<Testing::RecordingSession>(); // has no documents yet
    PublishGlobal(presentation, MetaSessionInstantiated{server});
    const Task<bool> results = RoundResults::WaitFor(clock, New<SharedValueFetcher>(sessions, nullptr, nullptr), 7,
                                                     "London", TimeSpan::FromSeconds(15));
    server->documents = {
        {&MetaSharedKeys::UnmarkedMessageBoxSize, 1},
        {&MetaSharedKeys::AllMessages, JsonArray{JsonObject{{"data", JsonObject{{"session_id", "London"}}}}}}};
    for (clock.Advance(TimeSpan::FromSeconds(1)); main.HasWork();) main.Pump();
    EXPECT_TRUE(results.Result());
}

struct MatchmakingTest : OnlineRoundsTest {
    MatchmakingTest() : OnlineRoundsTest(nullptr) {}
    void SetUp() override {}
    bool Start(const JsonObject& status) {
        OfflineRemoteState{.SharedDocuments = JsonObject{{"gamelift_matchmaking_status", status}}}.Save(
            folder + "/offline_files");
        RoundsTest::SetUp();
        return client.Await(games.StartGameAsync(NewStart(2)));
    }
};

TEST_F(MatchmakingTest, FindsARoomThatAlreadyHasTheRound) {
    host.fromMatchmaking = [this](const Connection::Handshake&) {
        return client.game.Shared.Store->Load<ZidorSimDTO>(ZidorSimDTO::PID);
    };
    ASSERT_TRUE(Start(FoundRoom()));
    EXPECT_EQ(Round()->RoomSim()->SessionID(), "a room");
    EXPECT_EQ(host.handshakes.at(0)->PlayerSessionID, "seat 3");
    EXPECT_EQ(host.handshakes.at(0)->ConnectionID, "7");
    EXPECT_FALSE(host.handshakes.at(0)->SimDTO);
}

TEST_F(MatchmakingTest, StartsNoRoundIfItFails) {
    EXPECT_FALSE(Start({{"status", "FAILED"}}));
    EXPECT_TRUE(host.handshakes.empty());
}

// The clock stands still until the search begins.
TEST_F(MatchmakingTest, GivesUpTheSearchAfterAWhile) {
    client.eachFrame = [this] {
        if (client.game.Shared.Store->Contains(ZidorSimDTO::PID)) clock.Advance(TimeSpan::FromSeconds(1));
    };
    EXPECT_FALSE(Start({{"status", "SEARCHING"}}));
}

// An older build has stored this result. The player has won 1000 chips, and still has to pay 200 chips for the card.
TEST_F(RoundsTest, ArePaidFromResultsOfAnOlderBuild) {
    static constexpr const char* cResult =
        "+gAAADow7qIBAAAAAf////8BAAAAAQAAAAgAAAA0m8CYAAAAAAgAAACFtEVMAAAAAAgAAABNawVOYF2MpjUAAABEKgq3AQAAACkA"
        "AADW3nF1AAEAAAD6AABAAAAAAAAAAAAIAAAAkW5Z6DcHHaUAAAAAAAAAAAgAAABF6+fvAAAAAAgAAABF6+fvAAAAAAgAAABEKgq3"
        "AAAAAAgAAAA2GMIiAAAAAAgAAAB8U0BkAAAAAAAAAAAgAAAAvol33AgAAAAvTaMu+NCf7AAAAAAIAAAAQeCR/wAAAAAIAAAARCoK"
        "twAAAAAIAAAAlHbueAAAAAAIAAAA+rPpFwAAAAA=";
    OfflineMessages::Of(folder).Add(Format("zidor_game_results:{0}", client.sim->Player()->QzID()), "0",
                                    JsonObject{{"base64_payload", cResult}});
    const int32_t before = Chips();
    EXPECT_TRUE(client.Do(New<AwardLootCmd>()));
    EXPECT_EQ(Chips(), before - 200 + 1000);
}

// Uses the save of a real player (Tests/session/players). An older build stored it during a round, and during a season
// of the pass.
struct OlderBuildsPlayerTest : RoundsTest {
    void SetUp() override {
        std::filesystem::copy(Engine::InProject("Tests/session/players/season"), folder,
                              std::filesystem::copy_options::recursive);
        clock.Advance(DateTime({2026, 1, 6}, DateTimeKind::Utc) - clock.UtcNow());
        RoundsTest::SetUp();
    }
};

TEST_F(OlderBuildsPlayerTest, GetsTheBetBackAndPlaysAnotherRound) {
    const auto& pass = client.sim->ZidorPass();
    EXPECT_EQ(client.sim->Player()->Level(), 3);
    EXPECT_EQ(pass->EventId(), "season_2026_01");
    const int32_t points = pass->PassPoints();
    EXPECT_TRUE(client.Do(New<AwardLootCmd>()));
    EXPECT_EQ(Chips(), 8344 + 200) << "the player must get back the bet of the interrupted round";

    client.eachFrame = [this] { clock.Advance(cFrame); };
    ASSERT_TRUE(client.Await(games.StartGameAsync(NewStart(2))));
    RunOfflineZidorRoom(*Round()->RoomSim(), 1);
    EXPECT_TRUE(client.Do(New<JoinRoomCmd>()));
    const auto star = New<DEBUG_CheatDaubSpaceCmd>(); // daubs a season star, because its number may never be called
    for (const Ref<SpaceData>& space : Round()->GetZidorCard(0)->Spaces())
        if (space->SubSymbolPowerup()) star->Index = space->Index();
    EXPECT_TRUE(client.Do(star));
    Play();
    const std::string session = Round()->RoomSim()->SessionID();
    client.Await(games.EndGameAsync());
    client.eachFrame = nullptr;
    const int64_t player = client.sim->Player()->QzID();
    EXPECT_TRUE(client.Await(games.CheckEndOfGameAsync(player, session, TimeSpan::FromSeconds(15))));
    EXPECT_TRUE(client.Do(New<AwardLootCmd>()));
    EXPECT_GT(pass->PassPoints(), points);
    client.Await(client.game.SendPendingCommandsAsync());
    EXPECT_GT(states.compared, 0);
}

} // namespace
} // namespace Brackwen::Client
