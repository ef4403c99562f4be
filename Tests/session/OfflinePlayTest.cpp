// Tests offline play with the real game. The offline server runs on its own thread, and must reach the same states as
// the client.
#include "client/fixtures/HeadlessClient.h"
#include "client/fixtures/Kills.h"
#include "client/fixtures/StateComparison.h"
#include "core/random/LCGRandom.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/PowerupBundles.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/TimeBonus.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "runtime/io/Files.h"
#include "runtime/text/Parse.h"
#include "runtime/time/ManualClock.h"
#include "runtime/time/SystemClock.h"
#include "session/SessionExceptions.h"

#include <gmock/gmock.h>

#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Brackwen::Client {
namespace {

using Testing::HeadlessClient;
using Testing::StateComparison;

std::string NewFolder(const std::string& name) {
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

Ref<SetPlayerNameCmd> NewNameCommand(std::string name) {
    auto command = New<SetPlayerNameCmd>();
    command->Name = std::move(name);
    return command;
}

TEST(OfflinePlayTest, ClientAndServerReachTheSameStates) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    StateComparison states(client.game);
    client.SignInOffline(NewFolder("offline_play"), {{"enable_debug_session", true}, {"collect_state", "data"}});
    EXPECT_EQ(client.sim->Player()->QzID(), 7);

    EXPECT_TRUE(client.ToggleBadge());
    const Ref<Adventures::AdventurePoint> point =
        client.sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
    const auto roll = New<RollPowerupBundleCmd>();
    roll->AdventurePointRef = point;
    roll->ZidorRoomProtoRef = point->Proto()->ProtoRooms.at(0);
    roll->NumCards = 2;
    EXPECT_TRUE(client.Do(roll));
    EXPECT_TRUE(client.Do(New<EnableDailyRewardsCmd>()));
    EXPECT_TRUE(client.Do(New<ClaimDailyRewardCmd>()));
    EXPECT_FALSE(client.Do(New<ClaimDailyRewardCmd>()));
    EXPECT_TRUE(client.Do(New<FetchCorvathPlayerStateCmd>())); // the server applies this command before the client
    EXPECT_EQ(states.compared, 5);

    clock.Advance(TimeSpan::FromHours(25));
    const int32_t chips = client.sim->Resources()->Chips()->Current();
    EXPECT_TRUE(client.Do(New<ClaimDailyRewardCmd>()));
    EXPECT_GT(client.sim->Resources()->Chips()->Current(), chips);
    client.Await(client.game.SendPendingCommandsAsync());
    EXPECT_EQ(states.compared, 6);
}

TEST(OfflinePlayTest, ScoreboardsShowGeneratedPlayers) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    client.SignInOffline(NewFolder("offline_others"));
    EXPECT_TRUE(client.Do(NewNameCommand("Ann")));
    client.eachFrame = [&] { clock.Advance(TimeSpan::FromMilliseconds(16)); };
    const Ref<IMetaServerSession> session = client.game.Sessions->Session();
    const auto ask = [&](ScoreboardRequest request) {
        return client.Await(session->RequestScoreboard(std::move(request)));
    };
    const ScoreboardResponse all = ask({"chips"});
    ASSERT_EQ(all.Table.size(), 50);
    EXPECT_EQ(all.Table[0].Score, 6120);
    EXPECT_EQ(all.Table[49].Score, 240);
    for (int32_t tries = 0; tries < 5; ++tries) {
        const ScoreboardResponse other = ask({"chips", 3, "8"});
        ASSERT_EQ(other.Table.size(), 3);
        std::set<int64_t> players;
        for (const ScoreboardEntry& row : other.Rows()) players.insert(row.Qzid);
        EXPECT_EQ(players.size(), other.Rows().size()) << "no player may be listed twice";
    }
    EXPECT_FALSE(ask({"chips", 3, "7"}).SpecificEntry) << "a player without a score mustn't have an entry";
    EXPECT_EQ(ask({"chips", 3, "abc"}).SpecificEntry->Id, "abc");
    const auto profiles = client.Await(session->RequestSocialPlayers({3, 1000}));
    const auto third = std::ranges::find(all.Table, "3", &ScoreboardEntry::Id);
    EXPECT_EQ(profiles.at(0)->Name, third->Name);
    EXPECT_EQ(profiles.at(1)->Qzid(), 1000);
}

TEST(OfflinePlayTest, WritesStateDifferencesToAFile) {
    const std::string folder = NewFolder("offline_difference");
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    client.SignInOffline(folder);
    client.sim->Resources()->Chips()->SetStackCount(777);
    EXPECT_TRUE(client.ToggleBadge());
    const Task<> sent = client.game.Batch->FlushPendingBatchAsync();
    while (!sent.HasEnded()) client.Frame();
    EXPECT_THROW(sent.ThrowUnlessSucceeded(), OutOfSyncException);
    const std::string file = folder + "/" + std::string(OfflineRemoteState::cPersistedDirectoryName);
    const JsonValue found = JsonValue::Parse(ReadTextFile(file + "/offline_debug_state"));
    EXPECT_THAT(found["difference"].As<std::string>(), testing::ContainsRegex("_stackCount\n *- 777\n *- 5000"));
}

TEST(OfflinePlayTest, IgnoresInvalidTestCalendars) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    for (const char* calendar : {"{\"schedule\": [", "[]", R"({"schedule": ["soon"]})"}) {
        const std::string folder = NewFolder("offline_calendar");
        HeadlessClient client(clock);
        const auto preferences = New<Engine::Preferences>(folder + "/preferences.json", clock, client.main);
        preferences->SetText("vintrel_session_offline_event_schedule", calendar);
        preferences->Save();
        EXPECT_NO_THROW(client.SignInOffline(folder)) << calendar;
    }
}

// The player sends random commands at random times.
TEST(OfflinePlayTest, RandomCommandsLeadToTheSameStates) {
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    StateComparison states(client.game);
    client.SignInOffline(NewFolder("offline_long"), {{"enable_debug_session", true}, {"collect_state", "data"}});
    LCGRandom script(5);
    const auto misc = client.game.Content->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const auto next = [&]() -> Ref<ISimCommand> {
        const auto& adventures = client.sim->AdventureManager()->GetAdventures();
        const auto& points =
            adventures.at(static_cast<size_t>(script.Range(0, std::ssize(adventures) - 1)))->AllPoints();
        const auto point = points.at(static_cast<size_t>(script.Range(0, std::ssize(points) - 1)));
        const auto minigame = misc->Minigames.at(static_cast<size_t>(script.Range(0, std::ssize(misc->Minigames) - 1)));
        switch (script.Range(0, 11)) {
        case 0: return New<ClaimDailyRewardCmd>();
        case 1: return New<EnableDailyRewardsCmd>();
        case 2: return New<ClaimTimeBonusCmd>();
        case 3:
        case 4:
        case 5:
        case 6:
            if (!client.sim->SlotsManager()->IsSlotMachineRunning(minigame.Proto()))
                return New<StartSlotMachineCmd>(minigame.Proto());
            if (script.Range(0, 3) == 0) return New<SetSlotsBetLevelCmd>(minigame.Proto(), script.Range(0, 3));
            return New<PlaySlotsMinigameCmd>(minigame.Proto());
        case 7: return New<SeenAdventurePointUnlockCmd>(point);
        case 8: return New<FetchCorvathPlayerStateCmd>();
        case 9: return New<GrantScheduledLPCmd>();
        default: {
            const auto roll = New<RollPowerupBundleCmd>();
            roll->AdventurePointRef = point;
            roll->ZidorRoomProtoRef = point->Proto()->ProtoRooms.at(0);
            roll->NumCards = script.Range(1, 4);
            return roll;
        }
        }
    };
    for (int32_t commands = 0; commands < 150; ++commands) {
        for (int32_t frames = script.Range(0, 5); frames > 0; --frames) {
            clock.Advance(TimeSpan::FromSeconds(script.Range(0, 3) == 0 ? script.Range(1, 20'000) : 0.016));
            client.Frame();
        }
        client.Do(next());
    }
    client.Await(client.game.SendPendingCommandsAsync());
    EXPECT_GT(states.compared, 50);
}

TEST(OfflinePlayTest, FinishWaitsUntilTheStateIsWritten) {
    const std::string folder = NewFolder("offline_busy");
    ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
    HeadlessClient client(clock);
    client.SignInOffline(folder);
    const std::string state = folder + "/" + std::string(OfflineRemoteState::cPersistedDirectoryName) + "/" +
                              std::string(OfflineRemoteState::cGameStateFileName);
    const int draft = ::open((state + ".draft").c_str(), O_CREAT | O_RDWR, 0600);
    ASSERT_EQ(::flock(draft, LOCK_EX), 0); // prevents the game from writing its state
    EXPECT_TRUE(client.ToggleBadge());
    const Task<> finished = client.game.SendPendingCommandsAsync();
    clock.Advance(TimeSpan::FromSeconds(20));
    for (int32_t frames = 0; frames < 10; ++frames) client.Frame();
    EXPECT_FALSE(finished.HasEnded());
    const std::string before = ReadTextFile(state);
    ::close(draft);
    client.Await(finished);
    EXPECT_TRUE(ReadTextFile(state) != before);
}

// The device's clock is set back between two sessions.
TEST(OfflinePlayTest, ContinuesAfterTheClockWasSetBack) {
    const std::string folder = NewFolder("offline_evenings");
    DateTime end;
    for (const int32_t day : {4, 2, 3}) {
        ManualClock clock(DateTime({2021, 3, day}, DateTimeKind::Utc));
        HeadlessClient client(clock);
        client.SignInOffline(folder, {{"enable_debug_session", false}}); // disabled, as on players' devices
        EXPECT_EQ(client.sim->Player()->Name(), day == 4 ? "Player 7" : "Ann");
        EXPECT_GE(client.sim->Now().ToDateTime(), end);
        EXPECT_TRUE(client.Do(NewNameCommand("Ann")));
        end = client.sim->Now().ToDateTime();
        client.Await(client.game.SendPendingCommandsAsync());
    }
}

// Renames the player to one number after another. Writes each number to the pipe `report` once the name has been saved.
[[noreturn]] void PlayUntilKilled(const std::string& folder, int report) {
    try {
        SystemClock clock;
        HeadlessClient client(clock);
        client.SignInOffline(folder);
        for (int32_t number = TryParse<int32_t>(client.sim->Player()->Name()).value_or(0);; ++number) {
            if (::write(report, &number, sizeof number) < 0) break;
            client.Do(NewNameCommand(std::to_string(number + 1)));
            client.Await(client.game.Batch->FlushPendingBatchAsync());
        }
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
    }
    ::_exit(1);
}

TEST(OfflinePlayTest, KeepsSentCommandsWhenKilled) {
    const std::string folder = NewFolder("offline_kills");
    Testing::GameFiles();
    LCGRandom random(SystemClock::Now().Ticks());
    int32_t safe = 0;
    for (int32_t kills = 0; kills < Testing::KillCount(6); ++kills) {
        int ends[2];
        ASSERT_EQ(::pipe(ends), 0);
        const pid_t player = ::fork();
        if (player == 0) PlayUntilKilled(folder, ends[1]);
        ::close(ends[1]);
        // Waits for the first number, because startup may take long. Every other run also waits for a second number.
        int32_t number = 0;
        for (int32_t numbersRead = 0; numbersRead <= kills % 2; ++numbersRead) {
            ASSERT_EQ(::read(ends[0], &number, sizeof number), static_cast<ssize_t>(sizeof number));
            ASSERT_GE(number, safe);
            safe = number;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(random.Range(0, 300)));
        ::kill(player, SIGKILL);
        int status = 0;
        ::waitpid(player, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
        do {
            ASSERT_GE(number, safe);
            safe = number;
        } while (::read(ends[0], &number, sizeof number) == sizeof number);
        ::close(ends[0]);
    }
    EXPECT_GT(safe, 0);
}

} // namespace
} // namespace Brackwen::Client
