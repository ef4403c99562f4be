// Tests content patches over real HTTP: while players continue to play, for offline players, and after the game was
// killed.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/Kills.h"
#include "client/fixtures/PatchService.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "engine/device/Files.h"
#include "game/EventDomains.h"
#include "game/powerups/GlobalPowerups.h"
#include "runtime/time/SharedClock.h"
#include "runtime/time/SystemClock.h"
#include "session/SessionEvents.h"
#include "session/delivery/configuration/CirraDownloader.h"
#include "session/delivery/patches/DCCFlow.h"
#include "session/delivery/patches/DCCInstaller.h"
#include "session/delivery/patches/OfflineManifestDownloader.h"
#include "session/online/OnlineSession.h"
#include "session/online/QzNetworkingExtensions.h"
#include "simulation/persistency/StateDifference.h"

#include <csignal>
#include <filesystem>
#include <sys/wait.h>

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Testing::GameService;
using Testing::HeadlessClient;
using testing::IsEmpty;
using Testing::PatchService;

std::string NewFolder(const std::string& name) {
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

// Returns the files of a patch. Each file defines its own boost, which doesn't exist in any other content.
JsonObject Files(int32_t count, const std::string& icon = "moon") {
    JsonObject files;
    for (int32_t i = 0; i < count; ++i) {
        const std::string name = Format("event_{0}", i);
        files.Set(name, JsonObject{{"global_powerups", JsonObject{{name, JsonObject{{"icon", icon}}}}}});
    }
    return files;
}

Ref<ProtoGlobalPowerup> FindBoost(IProtoResolver& content, int32_t number) {
    return content.GetOrDefaultByID<ProtoGlobalPowerup>(
        ProtoIDGen::FromPath(Format("global_powerups.event_{0}", number)));
}

struct Patching {
    Patching(HeadlessClient& client, const std::string& folder, const Ref<IDCCDownloader>& downloader,
             std::function<Task<Manifest>(bool)> manifests, const Ref<IDCCDownloader>& fallback = {})
        : flow(New<DCCFlow>(DCCFlow::Services{
              .Content = client.game.Content.As<ProtoDataStore>(),
              .Fetcher = New<DCCFetcher>(DCCFetcher::Services{.Clock = client.clock,
                                                              .DownloadManifest = std::move(manifests),
                                                              .Main = downloader,
                                                              .Fallback = fallback,
                                                              .PlayerFolder = folder}),
              .Trackers = New<DCC::Shared::DCCSegmentTracker_Multi>([] { return std::optional<std::string>(); }),
              .Commands = client.game.Commands,
              .IsContentInUse =
                  [&client] { return client.game.Frame->Status() == DeferredClient::WorkloadStatus::BlockingWork; },
              .DownloadAssets = [this] { return downloadAssets ? downloadAssets() : CompletedTask(); },
              .TriggerPoints = New<TriggerPointManager>(TriggerPointManager::Services{
                  .Clock = client.clock, .Actions = actions, .ActiveScene = [] { return "DrevaskStrip"; }}),
              .Attributes = New<SegmentAttributeReporter>(actions, client.game.Commands, RollingOfferServices())})) {}

    const Ref<UIActionRegistry> actions = New<UIActionRegistry>();
    std::function<Task<>()> downloadAssets;
    const Ref<DCCFlow> flow;
};

struct PatchPlayTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    GameService game{clock};
    PatchService patches;
    HeadlessClient client{clock, true};
    const std::string folder = NewFolder("patch_play");
    const Ref<Engine::HttpClient> http = New<Engine::HttpClient>();
    const Ref<OnlineManifestDownloader> manifests =
        New<OnlineManifestDownloader>(clock, http, patches.Config(), client.game.Sessions);
    Patching patching{client, folder, New<CirraDownloader_SDK>(clock, http, *patches.Config(), folder),
                      [this](bool isLogin) { return manifests->DownloadManifest(isLogin); },
                      New<FallbackDownloader>(http, *patches.Config())};
    DCCFlow& flow = *patching.flow;

    void SignIn() {
        client.Await(flow.InitializeAsync());
        auto config = New<Config::QzConfig>(JsonObject{{"appUrl", game.Url()}, {"client", "test"}});
        client.Play(client.Await(CreateOnlineSession(
            {.Clock = clock,
             .Http = http,
             .Config = config,
             .AuthData = {"access", 7},
             .Preferences = New<Engine::Preferences>(folder + "/preferences.json", clock, client.main),
             .Content = client.game.Content,
             .Store = client.game.Shared.Store,
             .Presentation = client.game.Presentation,
             .DynamicHash = flow.HashInUse()})));
    }
    void Offer(const std::string& version, const JsonObject& files) {
        patches.Offer(version, files);
        game.AddPatch(version, files);
    }
    // Checks that the server accepts a command, and reaches the same state as the client.
    void PlayAndCompareStates() {
        EXPECT_TRUE(client.ToggleBadge());
        EXPECT_NO_THROW(client.Await(client.game.Batch->FlushPendingBatchAsync()));
        const auto shared = [](const std::string& state) {
            return LazyPersistencyStore::FilterEncodedPersistencyData(
                state, PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
        };
        EXPECT_EQ(FindDifference(shared(client.game.Shared.Store->RetrievePersistencyData()), shared(game.State())),
                  "");
    }
    void ActivateBoost(int32_t number) {
        const auto activate = New<DEBUG_ActivateGlobalPowerupCmd>();
        activate->Powerup = FindBoost(*client.game.Content, number);
        activate->Time = TimeSpan::FromHours(1);
        EXPECT_TRUE(client.Do(activate));
    }
};

TEST_F(PatchPlayTest, ChangesTheContentOfARunningGame) {
    SignIn();
    EXPECT_EQ(flow.HashInUse(), "");
    PlayAndCompareStates();

    // The player can continue while the patch's images are downloaded.
    const TaskCompletionSource<> pictures;
    patching.downloadAssets = [&] { return pictures.GetTask(); };
    Offer("v1", Files(12));
    const Task<> run = flow.Execute();
    while (flow.CurrentState() != DCCFlow::State::DOWNLOAD_LIVEOPS_ASSETS) client.Frame();
    EXPECT_THAT(patches.TakeRequests(), ElementsAre(10, 2));
    ActivateBoost(11);
    PlayAndCompareStates();
    pictures.SetResult();
    client.Await(run);

    // Images are requested again even if the patch hasn't changed, because some of them may have failed to download.
    bool isAskedForPictures = false;
    patching.downloadAssets = [&] {
        isAskedForPictures = true;
        return CompletedTask();
    };
    client.Await(flow.Execute());
    EXPECT_TRUE(isAskedForPictures);
    patching.downloadAssets = nullptr;

    // The next patch lacks one file. The other files are unchanged.
    Offer("v2", Files(11));
    client.Await(flow.Execute());
    EXPECT_TRUE(flow.DidSucceed());
    EXPECT_THAT(patches.TakeRequests(), IsEmpty());
    EXPECT_FALSE(FindBoost(*client.game.Content, 11));
    EXPECT_TRUE(FindBoost(*client.game.Content, 10));
    PlayAndCompareStates();

    // One file can't be downloaded.
    Offer("v3", Files(11, "star"));
    patches.Withheld = "event_5";
    client.Await(flow.Execute());
    EXPECT_EQ(flow.CurrentState(), DCCFlow::State::FAIL);
    EXPECT_EQ(flow.HashInUse(), "v2");
    EXPECT_EQ(FindBoost(*client.game.Content, 4)->Icon, "moon");
    PlayAndCompareStates();

    // One file isn't valid content.
    patches.Offer("v4", {{"event_0", JsonArray()}});
    client.Await(flow.Execute());
    EXPECT_EQ(flow.HashInUse(), "v2");
    EXPECT_EQ(FindBoost(*client.game.Content, 4)->Icon, "moon");
    PlayAndCompareStates();
}

TEST_F(PatchPlayTest, IsAppliedBeforeTheSessionBegins) {
    Offer("v1", Files(1));
    SignIn();
    EXPECT_EQ(client.sim->DynamicDataHash, "v1");
    ActivateBoost(0);
    PlayAndCompareStates();

    // The server withdraws the patch.
    int32_t requests = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(SimEventDomains::Meta(), [&](const DCCServerRequestUpdateEvent&) { ++requests; });
    game.RemovePatch("v1");
    EXPECT_TRUE(client.ToggleBadge());
    const Task<> flush = client.game.Batch->FlushPendingBatchAsync();
    while (!flush.HasEnded()) client.Frame();
    EXPECT_EQ(requests, 1);
}

TEST_F(PatchPlayTest, FallsBackToTheSavedPatchIfTheServerHasNone) {
    patches.Offer("v1", Files(1));
    client.Await(flow.InitializeAsync());
    patches.ReportsSuccess = false;
    patches.Offer("v0", Files(2, "star"));
    client.Await(flow.InitializeAsync());
    EXPECT_EQ(flow.HashInUse(), "v1");
    Engine::WriteFileWhole(folder + "/LastDccManifest.json", "{");
    client.Await(flow.InitializeAsync());
    EXPECT_EQ(flow.HashInUse(), "v0");
    EXPECT_EQ(FindBoost(*client.game.Content, 0)->Icon, "star");
    EXPECT_THAT(patches.TakeRequests(), ElementsAre(1));
}

TEST_F(PatchPlayTest, IsRequestedAgainAfterAnInvalidAnswer) {
    const JsonValue busy = JsonObject{{"error", "busy"}};
    Offer("v1", Files(1));
    patches.OddAnswers = {JsonValue()};
    client.Await(flow.InitializeAsync());
    EXPECT_EQ(flow.HashInUse(), "v1");

    Offer("v2", Files(1, "star"));
    patches.OddAnswers = {busy, JsonObject()};
    EXPECT_THROW(client.Await(flow.InitializeAsync()), FetchConfigException);
    client.Await(flow.InitializeAsync());
    EXPECT_EQ(flow.HashInUse(), "v2");

    JsonObject files = Files(1, "star");
    files.Set("empty & #1 + 50%", JsonObject());
    patches.Offer("v3", files);
    patches.OddAnswers = {JsonObject{{"Data", ""}}};
    client.Await(flow.InitializeAsync());
    EXPECT_EQ(flow.HashInUse(), "v3");
}

TEST_F(PatchPlayTest, CanBeFetchedFileByFile) {
    const auto fetcher =
        New<DCCFetcher>(DCCFetcher::Services{.Clock = clock,
                                             .Main = New<CirraDownloader_SDK>(clock, http, *patches.Config(), folder),
                                             .PlayerFolder = folder});
    const auto fetch = [&] {
        client.Await(fetcher->DownloadConfigsSeparately(false, client.Await(manifests->DownloadManifest(false))));
    };
    patches.Offer("v1", Files(2));
    fetch();
    EXPECT_EQ(fetcher->GetCache().configs.Count(), 2);
    patches.Offer("v2", Files(2, "star"));
    patches.Withheld = "event_1";
    EXPECT_THROW(fetch(), FetchConfigException);
    EXPECT_EQ(fetcher->GetCache().configs.Count(), 3);
}

TEST_F(PatchPlayTest, StaysAppliedWhenTheContentIsReloaded) {
    Offer("v1", Files(1));
    client.Await(flow.InitializeAsync());
    const auto content = client.game.Content.As<ProtoDataStore>();
    content->SetLoadedData(LoadGameContent(Testing::GameFiles(), client.environment)->LoadedData());
    EXPECT_TRUE(FindBoost(*content, 0));
}

// Offline players still download patches if there is a network.
struct OfflinePatchTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    const std::string folder = NewFolder("offline_patch");

    std::string PlayAndGetPatch(const Ref<Config::QzConfig>& config) {
        HeadlessClient client(clock);
        const auto session = New<OfflineMetaServerSession>(OfflineMetaServerSession::Services{
            .Clock = client.clock,
            .DataFolder = folder,
            .Files = Testing::GameFiles(),
            .Content = client.game.Content,
            .Store = client.game.Shared.Store,
            .Debug = client.game.Debug,
            .Config = config,
            .Preferences = New<Engine::Preferences>(folder + "/preferences.json", clock, client.main)});
        client.Await(session->InitializeServerAsync());
        PublishGlobal(client.game.Presentation, MetaSessionInstantiated{session});

        const auto http = New<Engine::HttpClient>();
        const auto configs = New<CirraDownloader_SDK>(clock, http, *config, folder);
        const auto manifests = New<OfflineManifestDownloader>(
            OfflineManifestDownloader::Services{http, config, Testing::GameFiles(), client.game.Sessions, configs});
        const Patching patching(client, folder, configs, [=](bool) { return manifests->DownloadManifest(); });
        client.Await(patching.flow->InitializeAsync());
        client.Await(session->InitializeRemoteSimAsync({}, patching.flow->HashInUse(), patching.flow->Segments()));
        client.Play(session);
        EXPECT_TRUE(client.ToggleBadge());
        client.Await(client.game.Batch->FlushPendingBatchAsync());
        return client.sim->DynamicDataHash;
    }
};

TEST_F(OfflinePatchTest, UsesPatchesOnlyIfTheyCanBeDownloaded) {
    const auto config = [](JsonObject api) {
        return New<Config::QzConfig>(
            JsonObject{{"api", std::move(api)}, {"multiplayer", JsonObject{{"offline_QzID", 7}}}});
    };
    EXPECT_EQ(PlayAndGetPatch(config({})), "");
    EXPECT_EQ(PlayAndGetPatch(config({{"protocol", "http://"}, {"domain", "127.0.0.1:1"}})), "");
    {
        PatchService patches;
        patches.Offer("v1", Files(2));
        EXPECT_EQ(PlayAndGetPatch(patches.Config()), "v1");
        patches.ReportsSuccess = false;
        patches.Offer("v0", Files(1));
        EXPECT_EQ(PlayAndGetPatch(patches.Config()), "v0");
        patches.ReportsSuccess = true;
        patches.Offer("v2", Files(3));
        patches.Withheld = "event_2";
        EXPECT_EQ(PlayAndGetPatch(patches.Config()), "");
    }
    EXPECT_EQ(PlayAndGetPatch(config({})), "");
}

TEST_F(OfflinePatchTest, InstallContentPatchesAddsAWorkingService) {
    HeadlessClient client(clock);
    const auto services = New<Container>();
    services->AddInstance<IClock>(New<SharedClock>(clock));
    services->AddInstance<Engine::IQzHttpClient>(New<Engine::HttpClient>());
    services->AddInstance(New<Config::QzConfig>());
    services->AddInstance<UIActionRegistry>(New<UIActionRegistry>());
    services->AddInstance(client.game.Content.As<ProtoDataStore>());
    services->AddInstance(client.player);
    InstallContentPatches(*services, {.Game = client.game,
                                      .InstalledFiles = Testing::GameFiles(),
                                      .PlayerFolder = folder,
                                      .ActiveScene = [] { return ""; }});
    const auto patches = services->Resolve<IContentPatches>();
    client.Await(patches->InitializeAsync());
    patches->SetupDCCAfterLoginSuccess();
    EXPECT_EQ(patches->HashInUse(), "");
}

// Downloads the patch's files again and again, each time into an empty cache.
[[noreturn]] void DownloadUntilKilled(const Ref<Config::QzConfig>& config, const std::string& folder,
                                      const Manifest& manifest) {
    for (SystemClock clock;;) {
        const auto downloader = New<CirraDownloader_SDK>(clock, New<Engine::HttpClient>(), *config, folder);
        downloader->OnPreDownloadConfigs(manifest);
        const Task<HashToConfigs> configs = downloader->DownloadAllJsonData(manifest.configs);
        while (!configs.HasEnded()) std::this_thread::yield();
        ManifestDeviceCache(folder).Save(manifest);
        std::filesystem::remove_all(folder + "/cirra");
    }
}

TEST(PatchFilesTest, AreCompleteAfterTheGameWasKilled) {
    const std::string folder = NewFolder("patch_kills");
    PatchService patches;
    patches.Offer("v1", Files(12, std::string(30'000, 'x')));
    SynchronizationContext main;
    const SynchronizationContext::Scope scope(main);
    SystemClock clock;
    const auto http = New<Engine::HttpClient>();
    const auto await = [&](const auto& task) {
        while (!task.HasEnded()) main.Pump();
        return task.Result();
    };
    const Manifest manifest =
        await(New<OnlineManifestDownloader>(clock, http, patches.Config(),
                                            New<MetaSessionProvider>(ClientEventDomains::Presentation(), true))
                  ->DownloadManifest(false));
    LCGRandom random(SystemClock::Now().Ticks());
    for (int32_t kills = 0; kills < Testing::KillCount(10); ++kills) {
        const pid_t game = ::fork();
        if (game == 0) {
            const SynchronizationContext::Scope none(nullptr);
            DownloadUntilKilled(patches.Config(), folder, manifest);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(random.Range(10, 80)));
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);

        const auto next = New<CirraDownloader_SDK>(clock, http, *patches.Config(), folder);
        next->OnPreDownloadConfigs(manifest);
        const HashToConfigs configs = await(next->DownloadAllJsonData(manifest.configs));
        EXPECT_EQ(configs.Count(), 12);
        for (const auto& [hash, config] : configs) EXPECT_GT(config.content.size(), 30'000u);
        if (const auto last = ManifestDeviceCache(folder).Load()) EXPECT_EQ(last->configs.Count(), 12);
    }
}

} // namespace
} // namespace Brackwen::Client
