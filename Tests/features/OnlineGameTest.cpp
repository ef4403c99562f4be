// Tests the whole game over a network: the player signs in, and all data is fetched over HTTP.
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/PatchService.h"
#include "client/login/LoginInstaller.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "features/lobby/MetaGameState.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/PlayerCommands.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "runtime/io/Files.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/ui/root/UIManager.h"
#include "session/LoginServices.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"
#include "session/delivery/patches/DCCFlow.h"
#include "session/delivery/patches/Manifests.h"
#include "simulation/ISimulationProvider.h"

#include <filesystem>

namespace Brackwen::Client {
namespace {

using testing::AllOf;
using Testing::AssetServer;
using testing::Contains;
using Testing::GameService;
using Testing::PatchService;

struct Accounts final : Object, IAuthService {
    Task<AuthenticationData> AuthenticateAsync(std::string) override {
        return CompletedTask(AuthenticationData{"access", 7});
    }
    std::string GetCurrentAuthProvider() const override { return {}; }
    void Logout() override {}
    void DeleteCachedAuthData() override {}
};

// Simulates an attribution service whose data isn't available until the game is running.
struct LateAttribution final : AdjustSDKManager {
    std::string GetGoogleAdId() const override { return ++questions < 10 ? "" : "g1"; }
    mutable int32_t questions = 0;
};

// The server's clock. It advances with the game's clock, frame by frame, but is a day ahead.
struct GameClock final : IClock {
    DateTime UtcNow() const override { return DateTime({2026, 1, 6}, DateTimeKind::Utc) + Elapsed(); }
    TimeSpan Elapsed() const override { return TimeSpan{ticks}; }
    Timer CallAt(TimeSpan, std::function<void()>) override { return {}; }
    std::atomic<int64_t> ticks = 0;
};

struct OnlineGameTest : testing::Test {
    RestoredTexts texts;
    const Engine::Testing::TestFolder folder;
    GameClock clock;
    GameService service{clock};
    PatchService patches;
    AssetServer assets;
    std::mutex statsMutex;
    std::string stats; // all requests to the statistics service
    const Engine::Testing::LoopbackServer statsService{[this](const auto& request) {
        const std::lock_guard lock(statsMutex);
        stats += request.Content + "\n";
        return Engine::Testing::LoopbackServer::Answer(200, R"({"sid": "s1"})", "");
    }};
    std::optional<ScriptedGame> game;
    int64_t startedAt = 0; // start time on the server's clock

    OnlineGameTest() {
        service.Patches = [this](const std::string& line) { return patches.Reply(line); };
        OfferPatch("v1", "moon");
        assets.AddBundle("town", {{"UI/Harbour", R"({"name": "Harbour"})"}});
        assets.ServeStart();
        for (const char* each : {"ProtoData", "animations", "content", "fonts", "pictures", "screens", "sounds"})
            std::filesystem::create_symlink(Engine::InProject("Data") + "/" + each, folder.path + each);
        folder.Write("config.json", JsonValue(JsonObject{{"client", "test"},
                                                         {"bundleVersion", "0.1"},
                                                         {"opt_server", "force_remote"},
                                                         {"appUrl", service.Url()},
                                                         {"client_config_url", assets.Url() + "config"},
                                                         {"qzstats", JsonObject{{"serverUrl", statsService.Url()}}},
                                                         {"api", JsonObject{{"url", patches.Url()}}},
                                                         {"cirra", JsonObject{{"cdn", patches.Url()},
                                                                              {"product_id", "bingo"},
                                                                              {"fallback_endpoint", "/fallback"}}}})
                                        .ToJson());
        folder.Write("player/preferences.json",
                     JsonValue(JsonObject{{EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 1},
                                          {EnginePrefsDrivenConfig::cConfirmedAge_PrefKey, 42}})
                         .ToJson());
        Start();
    }

    void Start() {
        startedAt = clock.ticks;
        game.reset();
        game.emplace(GameSettings{.data = folder.path,
                                  .installed = "installed",
                                  .player = folder.path + "player",
                                  .install = [](Container& services) {
                                      InstallLogin(services);
                                      services.Remove<IAuthService>();
                                      services.Remove<IAccountPatches>();
                                      services.AddInstance<IAuthService>(New<Accounts>());
                                      services.Remove<AdjustSDKManager>();
                                      services.AddInstance<AdjustSDKManager>(New<LateAttribution>());
                                  }});
        PlayUntil([this] { return IsInLobby(); });
    }

    void OfferPatch(const std::string& version, const std::string& icon) {
        const JsonObject files{
            {"boost", JsonObject{{"global_powerups", JsonObject{{"event", JsonObject{{"icon", icon}}}}}}}};
        patches.Offer(version, files);
        service.AddPatch(version, files);
    }
    // Plays until `isDone` returns true. Sleeps between frames, because the network runs in real time.
    template<class F> void PlayUntil(const F& isDone) {
        for (int32_t frames = 0; frames < 6000 && !isDone(); ++frames) {
            game->Frame();
            clock.ticks = startedAt + game->Clock.Elapsed().ticks;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isDone());
    }
    bool IsInLobby() {
        return game->Played.Client().State().ActiveNavState().As<MetaGameState>() &&
               !game->Played.Services().Resolve<UIManager>()->LoadingScreenIsActive();
    }
    Ref<MetaSimulation> Player() {
        return game->Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    }
    std::string BoostIcon() {
        const auto boost = game->Played.Services().Resolve<IProtoResolver>()->GetOrDefaultByID<ProtoGlobalPowerup>(
            ProtoIDGen::FromPath("global_powerups.event"));
        return boost ? boost->Icon : "";
    }
    void Rename(const std::string& name) {
        const auto rename = New<SetPlayerNameCmd>();
        rename->Name = name;
        DeferredClient::ForgetTask(
            game->Played.Services().Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(rename));
        DeferredClient::ForgetTask(game->Played.Services().Resolve<CommandBatch>()->FlushPendingBatchAsync());
    }
    // Confirms the message box about the restart, and waits until the game is back in the lobby.
    void Restart() {
        const int32_t starts = game->Played.Client().RestartCount();
        constexpr const char* cButton = "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One";
        PlayUntil([&] { return game->Find("").Find(cButton) != nullptr; });
        game->Play(0.5);
        game->Tap(cButton);
        PlayUntil([&] { return game->Played.Client().RestartCount() == starts + 1 && IsInLobby(); });
    }
};

TEST_F(OnlineGameTest, GetsTheServersTimePatchesAndAssets) {
    const TimeSpan ahead = MetaServices(game->Played.Services()).Time->CoordinatedNow() - game->Clock.UtcNow();
    EXPECT_NEAR(ahead.TotalHours(), 24, 0.1) << "countdowns use the server's time";
    PlayUntil([this] { return Player()->DynamicDataHash == "v1"; });
    EXPECT_EQ(BoostIcon(), "moon");
    EXPECT_TRUE(game->Played.Services().Resolve<IAssetLoader>()->Load<SceneObject>("/UI/Harbour"));

    // Another patch is offered while the player is in the lobby, just after the game has requested patches. The game
    // requests them again whenever the player returns to it, unless a request is still pending.
    const auto flow = game->Played.Services().Resolve<IContentPatches>().Cast<DCCFlow>();
    PlayUntil([&] { return flow->DidSucceed(); });
    OfferPatch("v2", "star");
    PlayUntil([&] {
        const bool hasAnswer = flow->DidSucceed() || flow->CurrentState() == DCCFlow::State::FAIL;
        if (hasAnswer && BoostIcon() != "star")
            for (const bool isAway : {true, false}) game->Played.Client().OnPauseChanged(isAway);
        return Player()->DynamicDataHash == "v2";
    });
    EXPECT_EQ(BoostIcon(), "star");
    const size_t applied = service.Applied().size();
    Rename("Ann");
    PlayUntil([&] { return service.Applied().size() > applied; });
}

TEST_F(OnlineGameTest, FetchesContentAgainOnlyIfItIsDamaged) {
    assets.ServeStart("content_2", "texts_2");
    assets.Serve("/content_2", ReadTextFile("installed/protoData_app.bytes"));
    assets.Serve("/texts_2", R"("5","Hello")");
    assets.TakeRequests();
    Start();
    EXPECT_THAT(assets.TakeRequests(), AllOf(Contains("/content_2"), Contains("/texts_2")));

    for (const char* file : {"/content_2", "/texts_2"}) assets.Serve(file, "Out of order");
    Start();
    EXPECT_THAT(assets.TakeRequests(),
                testing::Each(testing::AnyOf("/config", testing::StartsWith("/version_mapping_android_"))));
    EXPECT_EQ(LocalizedString::Table().Find(5), "Hello");

    assets.Serve("/content_2", ReadTextFile("installed/protoData_app.bytes"));
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder.path + "player/DownloadableContent"))
        if (file.path().filename() == "content_2") Engine::WriteFileWhole(file.path(), "damaged");
    Start();
    EXPECT_THAT(assets.TakeRequests(), Contains("/content_2"));
}

TEST_F(OnlineGameTest, ThePlayerCanRetryIfTheContentCantBeFetched) {
    constexpr const char* cRetry = "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One";
    assets.ServeStart("content_2");
    game->Played.Client().RestartApp();
    PlayUntil([&] { return game->Find("").Find(cRetry) != nullptr; });
    assets.Serve("/content_2", ReadTextFile("installed/protoData_app.bytes"));
    game->Play(0.5);
    game->Tap(cRetry);
    PlayUntil([this] { return IsInLobby(); });
    EXPECT_EQ(BoostIcon(), "moon");
}

TEST_F(OnlineGameTest, ShowsTheLobbyWhenThePlayerHasAgreedToNewTerms) {
    constexpr const char* cAccept = "UI/GlobalPopupLayer/TermsOfServiceDialog/Card/Accept";
    service.Terms = 2;
    game->Played.Client().RestartApp();
    PlayUntil([&] { return game->Find("").Find(cAccept) != nullptr; });
    const auto lobby = [&] { return game->Played.Client().State().ActiveNavState().As<MetaGameState>(); };
    PlayUntil([&] { return lobby() && lobby()->Loaded(); });
    game->Play(2);
    EXPECT_FALSE(IsInLobby()) << "the loading screen still covers the lobby";
    game->Tap(cAccept);
    PlayUntil([&] { return IsInLobby(); });
}

TEST_F(OnlineGameTest, ReportsItsStartToTheStatistics) {
    for (const char* record :
         {"client_session", "sys_info", "system_manager_initialized", "game_session", "\"adjust\""}) {
        SCOPED_TRACE(record);
        PlayUntil([&] {
            const std::lock_guard lock(statsMutex);
            return stats.find(record) != std::string::npos;
        });
    }
}

// The game restarts after a long pause.
TEST_F(OnlineGameTest, ALongPauseWithoutANetworkLosesNoCommands) {
    const auto chooseAndSleep = [this](const char* room) {
        const auto choose = New<RoomSelectedCmd>();
        choose->Room = Player()->ProtoResolver()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath(room));
        game->Played.Services().Resolve<DeferredClient::CommandDispatcher>()->Dispatch(choose);
        PlayUntil([&] { return Player()->LastSelectedRoom == choose->Room; });
        game->Played.Client().OnPauseChanged(true);
        game->Clock.Advance(TimeSpan::FromHours(1));
        game->Played.Client().OnPauseChanged(false);
    };
    service.ForeignBody = "<html>Sign in to this network</html>";
    service.ForeignAnswers = 2;
    const Ref<MetaSimulation> former = Player();
    chooseAndSleep("zidor_rooms.london");
    PlayUntil([&] { return Player() && Player() != former && IsInLobby(); });
    EXPECT_EQ(Player()->LastSelectedRoom->ProtoName(), "london");

    service.ForeignAnswers = 1000;
    chooseAndSleep("zidor_rooms.kitchen");
    PlayUntil([this] { return game->Find("").Find("UI/GlobalPopupLayer/GenericMessageBox") != nullptr; });
    EXPECT_EQ(game->Played.Client().RestartCount(), 1) << "the game doesn't restart before the player confirms it";
    service.ForeignAnswers = 0;
    Restart();
}

// The season is extended while the window is minimized and the computer sleeps. The game learns of it when it restarts.
TEST_F(OnlineGameTest, ALongPauseDoesntEndAnExtendedSeason) {
    const DateTime start = clock.UtcNow();
    const auto plan = [&](int32_t days) {
        const auto at = [&](int32_t day) { return (start + TimeSpan::FromDays(day)).ToUnixMilliseconds(); };
        const JsonArray seasons{JsonObject{{"id", "season"}, {"start", at(-1)}, {"end", at(days)}},
                                JsonObject{{"id", Format("next_{0}", days)}, {"start", at(days)}, {"end", at(40)}}};
        service.Calendar = JsonArray{JsonObject{{"event", "scheduled_events.pass_season"}, {"times", seasons}}};
    };
    plan(2);
    game->Played.Client().RestartApp();
    PlayUntil([&] { return Player() && Player()->ZidorPass()->Activated() && IsInLobby(); });
    const Ref<MetaSimulation> former = Player();
    game->Played.Client().OnPauseChanged(true);
    plan(10);
    game->Clock.Advance(TimeSpan::FromDays(3));
    clock.ticks = startedAt + game->Clock.Elapsed().ticks;
    game->Play(0.1);
    game->Played.Client().OnPauseChanged(false);
    PlayUntil([&] { return Player() && Player() != former && IsInLobby(); });
    EXPECT_EQ(Player()->ZidorPass()->EventId(), "season");
}

TEST_F(OnlineGameTest, RestartsWithTheServersStateAndPatches) {
    const DeferredClient::Testing::LogWatch log;
    service.Edit([](MetaSimulation& player) { player.Resources()->Chips()->SetStackCount(777); });
    Rename("Ann");
    Restart();
    EXPECT_EQ(Player()->Resources()->Chips()->Current(), 777);

    // The server withdraws the player's patch and offers another one.
    service.RemovePatch("v1");
    OfferPatch("v3", "sun");
    Rename("Bo");
    Restart();
    EXPECT_EQ(BoostIcon(), "sun");

    service.Headers = "Qz-Version-Reset: 1\r\n";
    Rename("Cy");
    Restart();
}

} // namespace
} // namespace Brackwen::Client
