// Tests how assets get from a server to the player's screen.
#include "session/delivery/assets/AssetDownloads.h"
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/HeadlessClient.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Files.h"
#include "engine/render/PixelFiles.h"
#include "engine/templates/Templates.h"
#include "game/EventDomains.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/offers/TacticalOfferManager.h"
#include "runtime/io/Files.h"
#include "runtime/time/ManualClock.h"
#include "runtime/time/SharedClock.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/assets/ShippedAssetLoader.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/FrameUpdates.h"
#include "session/delivery/assets/MissingContent.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace Brackwen::Client::Testing {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;

// A client with the services that downloads require.
struct Client {
    Client(const std::string& folder, const AssetServer& server, Engine::Templates* templates = nullptr,
           bool hasBundles = true, Engine::Assets* pictures = nullptr, bool isPlayingOnline = true)
        : scope(main) {
        const auto config = New<ClientConfig>();
        config->AssetManifestPath = server.Url() + "versions";
        config->AssetUrlBase = server.Url().substr(0, server.Url().size() - 1);
        services->AddInstance<IClock>(New<SharedClock>(clock));
        services->AddInstance(config);
        services->AddInstance<Engine::IQzHttpClient>(New<Engine::HttpClient>());
        services->AddInstance(New<Config::QzConfig>(JsonObject{{"bundleVersion", "0.1"}}));
        services->AddInstance(New<Engine::Preferences>(folder + "/preferences.json", clock, main));
        services->AddInstance(New<CrashlyticsDebugger>());
        services->AddInstance<FrameUpdates, DeferredClient::IFrameUpdateRegistry>(New<FrameUpdates>());
        InstallAssetDownloads(*services, {.PlayerFolder = folder,
                                          .BuiltinFolder = folder + "/builtin",
                                          .InstalledFiles = StreamingAssets(folder),
                                          .Templates = templates,
                                          .Media = pictures,
                                          .IsPlayingOnline = isPlayingOnline,
                                          .DisableAssetBundles = !hasBundles});
        if (pictures) {
            services->AddInstance<IAssetLoader>(New<ShippedAssetLoader>(*templates, *pictures, main));
            services->AddInstance(New<QzAudioManager>(
                New<Engine::AudioEvents>(main, *pictures, New<Engine::Mixer>(clock, Engine::MixerOutput::None))));
        }
        downloads = services->Resolve<IAssetDownloads>();
    }
    ~Client() { services->Resolve<AssetManager>()->Shutdown(); }

    void Frame() {
        services->Resolve<FrameUpdates>()->Update(0);
        main.Pump();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void Await(const Task<>& task) {
        while (!task.HasEnded()) Frame();
        task.ThrowUnlessSucceeded();
    }

    SystemClock clock;
    SynchronizationContext main;
    const SynchronizationContext::Scope scope;
    const Ref<Container> services = New<Container>();
    Ref<IAssetDownloads> downloads;
};

class AssetDownloadsTest : public testing::Test {
protected:
    AssetDownloadsTest() { std::filesystem::remove_all(folder); }

    void ServeManifests(const std::string& stableHash, const AssetServer& live = AssetServer(),
                        const std::string& liveHash = "live") {
        server.Serve("/" + stableHash, server.ManifestText());
        server.Serve("/" + liveHash, live.ManifestText());
        const JsonObject manifests{{"StableManifest", stableHash}, {"LiveopsManifest", liveHash}};
        server.Serve(
            "/versions",
            JsonValue(JsonObject{{"VersionManifestMappingDataCollection", JsonObject{{"0.1", manifests}}}}).ToJson());
    }

    const std::string folder = testing::TempDir() + "asset_downloads";
    AssetServer server;
};

TEST_F(AssetDownloadsTest, DownloadsNewBundlesOnceAndDeletesOldOnes) {
    server.AddBundle("town", {{"UI/Harbour", R"({"name": "Harbour"})"}});
    ServeManifests("stable_1");
    Engine::Templates templates(folder + "/screens");
    EXPECT_FALSE(templates.Has("UI/Harbour"));
    {
        Client client(folder, server, &templates);
        client.Await(client.downloads->LoadInitialAssets());
        EXPECT_EQ(templates.Get("UI/Harbour").Name, "Harbour");
        EXPECT_THAT(server.TakeRequests(), UnorderedElementsAre("/versions", "/stable_1", "/live", "/town_1"));
    }
    EXPECT_FALSE(templates.Has("UI/Harbour")); // the template was unloaded with the client
    {
        Client again(folder, server);
        again.Await(again.downloads->LoadInitialAssets());
        EXPECT_THAT(server.TakeRequests(), testing::IsSubsetOf({"/versions"}));
    }

    // The server offers new assets, while the player still has the old manifests.
    server.Bundles = {};
    server.AddBundle("city", {{"UI/Market", "{}"}});
    ServeManifests("stable_2");
    Client updated(folder, server);
    updated.Await(updated.downloads->LoadInitialAssets());
    const std::string versions = folder + "/asset_bundle_mapping_collection.json";
    // Waits until the new manifests have been loaded in the background.
    while (ReadTextFile(versions).find("stable_2") == std::string::npos) updated.Frame();
    Client last(folder, server);
    last.Await(last.downloads->LoadInitialAssets());
    EXPECT_TRUE(last.services->Resolve<AssetManager>()->GetBundleEntryByName("city"));
    EXPECT_FALSE(std::filesystem::exists(folder + "/DownloadableContent/assets/town_1"));
}

TEST_F(AssetDownloadsTest, LoadingAnAssetDownloadsItsBundle) {
    AssetServer live;
    live.AddBundle("event", {{"UI/Event", R"({"name": "Event"})"},
                             {"event/star", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)"}});
    live.AddBundle("later", {{"UI/Later", "{}"}});
    live.AddPackage("gulls", {}, {{"sounds/harbour/Play_gulls.ogg", "gulls"}});
    ServeManifests("stable_1", live);
    for (const char* hash : {"event_1", "later_1", "gulls_1"})
        server.Serve(std::string("/") + hash, live.ContentOf(hash));
    Engine::Templates templates(folder + "/screens");
    Engine::Assets pictures(folder);
    Client client(folder, server, &templates, true, &pictures);
    client.Await(client.downloads->LoadInitialAssets());
    client.services->Resolve<Engine::Preferences>()->SetInt("QzAssetManagerEnableContentLog", 1);
    const auto loader = client.services->Resolve<IAssetLoader>();
    EXPECT_FALSE(loader->Load<Engine::Picture>("event/star"));

    Ref<Object> event;
    loader->Load(TypeOf<Engine::SceneObject>(), "/UI/Event", client.services,
                 [&](const Ref<Object>& loaded) { event = loaded; });
    while (!event) client.Frame();
    EXPECT_EQ(event.Cast<Engine::SceneObject>()->Name, "Event");
    EXPECT_THAT(client.services->Resolve<AssetManager>()->GetContentRequestLog(), testing::StartsWith("UI/Event - "));
    EXPECT_EQ(loader->Load<Engine::Picture>("event/star")->Size(), (Engine::Vec2{8, 8}));

    const auto audio = client.services->Resolve<QzAudioManager>();
    std::optional<bool> isLoaded;
    audio->LoadBankAsync("harbour", [&](bool isThere) { isLoaded = isThere; });
    while (!isLoaded) client.Frame();
    EXPECT_TRUE(*isLoaded);
    EXPECT_NE(audio->PostEvent("Play_gulls"), 0);
    EXPECT_EQ(loader->Load<Engine::Sound>("harbour/Play_gulls")->File->size(), 5u);

    EXPECT_FALSE(templates.Has("UI/Later"));
    client.downloads->StartBackgroundDownload();
    while (!templates.Has("UI/Later")) client.Frame();
}

TEST_F(AssetDownloadsTest, OnlyPicturesAreLoadedFromWebAddresses) {
    const Engine::Testing::TestFolder own;
    Engine::WritePng(own.path + "ann.png", Engine::Bitmap(8, 6));
    server.Serve("/ann.png", ReadTextFile(own.path + "ann.png"));
    server.Serve("/page", R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)");
    server.Serve("/huge.png", "\x89PNG" + std::string(AssetManager::cMaxPictureBytes, ' '));
    Engine::WritePng(own.path + "wide.png", Engine::Bitmap(AssetManager::cMaxPictureSide + 1, 1));
    server.Serve("/wide.png", ReadTextFile(own.path + "wide.png"));
    Engine::Templates templates(folder + "/screens");
    Engine::Assets pictures(folder);
    Client client(folder, server, &templates, true, &pictures);
    const auto load = [&](const std::string& address) {
        std::optional<Ref<Object>> picture;
        client.services->Resolve<IAssetLoader>()->Load(TypeOf<Engine::Picture>(), address, client.services,
                                                       [&](const Ref<Object>& loaded) { picture = loaded; });
        while (!picture) client.Frame();
        return picture->As<Engine::Picture>();
    };
    for (int32_t times = 0; times < 2; ++times) EXPECT_EQ(load(server.Url() + "ann.png")->Size(), (Engine::Vec2{8, 6}));
    EXPECT_THAT(server.TakeRequests(), ElementsAre("/ann.png"));
    for (const std::string& address : {server.Url() + "page", server.Url() + "huge.png", server.Url() + "wide.png",
                                       server.Url() + "missing", "file://" + own.path + "ann.png"})
        EXPECT_FALSE(load(address)) << address;
}

TEST_F(AssetDownloadsTest, DownloadsAssetsOfNewOffersAndLiveEvents) {
    ServeManifests("stable_1");
    {
        Client before(folder, server);
        before.Await(before.downloads->LoadInitialAssets());
    }
    AssetServer live;
    live.AddBundle("offer", {{"UI/Popup", "{}"}, {"Roundel", "{}"}});
    live.AddBundle("event", {{"UI/Events/WeekendFair", "{}"}});
    live.AddBundle("room", {{"rooms/fairground", "{}"}});
    live.AddBundle("other", {{"UI/Other", "{}"}});
    ServeManifests("stable_1", live, "live_2");
    for (const char* hash : {"offer_1", "event_1", "room_1"})
        server.Serve(std::string("/") + hash, live.ContentOf(hash));
    HeadlessClient player(AssetClient::sClock);
    player.SignInOffline(folder + "/offline");
    const auto offer =
        player.game.Content->GetByID<ProtoTacticalOffer>(ProtoIDGen::FromPath("tactical_offers.starter"));
    const auto event =
        player.game.Content->GetByID<ProtoScheduledEvent>(ProtoIDGen::FromPath("scheduled_events.weekend_fair"));
    player.sim->Process([&] {
        player.sim->TacticalOfferManager()->ActivateOffer(offer);
        player.sim->EventScheduler()->ActivateEvent(event, "1");
    });
    offer->PopupPrefab = "Popup";
    offer->RoundelPrefab = "Roundel";
    event->HUDData->MainPageViewTemplate = "Events/WeekendFair";

    Client client(folder, server);
    server.IsStuck = true; // forces the client to start with the manifests that it already has
    client.Await(client.downloads->LoadInitialAssets());
    server.IsStuck = false;
    const auto downloads = client.downloads.Cast<AssetDownloads>();
    while (downloads->CountBundles() == 0) {
        client.Frame();
        client.Await(downloads->LoadSessionAssets(player.sim));
    }
    EXPECT_EQ(downloads->CountBundles(), 3);
    const auto assets = client.services->Resolve<AssetManager>();
    for (const char* bundle : {"offer", "event", "room"})
        EXPECT_TRUE(assets->Files->IsUnpacked(*assets->GetBundleEntryByName(bundle)));
    offer->PopupPrefab = offer->RoundelPrefab = "";
}

TEST_F(AssetDownloadsTest, SendsNoRequestsIfBundlesAreDisabled) {
    Client client(folder, server, nullptr, false);
    client.Await(client.downloads->LoadInitialAssets());
    client.Await(client.downloads->LoadSessionAssets(nullptr));
    client.downloads->StartBackgroundDownload();
    client.Frame();
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
}

TEST_F(AssetDownloadsTest, OfflinePlayersDontWait) {
    server.AddBundle("town", {{"UI/Harbour", "{}"}});
    ServeManifests("stable_1");
    Engine::Templates templates(folder + "/screens");
    Client client(folder, server, &templates, true, nullptr, false);
    server.IsStuck = true;
    EXPECT_TRUE(client.downloads->LoadInitialAssets().HasSucceeded());
    server.IsStuck = false;
    while (!templates.Has("UI/Harbour")) client.Frame();
}

TEST_F(AssetDownloadsTest, DamagedFilesOnTheDeviceAreFetchedAgain) {
    server.AddBundle("town", {{"UI/Harbour", "{}"}});
    ServeManifests("stable_1");
    for (const char* file : {"asset_bundle_mapping_collection.json", "asset_manifest_stableManifest.json"}) {
        {
            Client client(folder, server);
            client.Await(client.downloads->LoadInitialAssets());
        }
        Engine::WriteFileWhole(folder + "/" + file, R"({"bundles": [)");
    }
    Engine::WriteFileWhole(folder + "/builtin/builtin_manifest.txt", "{"); // the game works without this file
    Client client(folder, server);
    client.Await(client.downloads->LoadInitialAssets());

    server.Serve("/versions", "{}");
    std::filesystem::remove_all(folder);
    Client lost(folder, server);
    EXPECT_THROW(lost.Await(lost.downloads->LoadInitialAssets()), FetchAssetManifestException);
}

TEST_F(AssetDownloadsTest, FailedDownloadsAskThePlayerWhetherToRetry) {
    server.AddBundle("town", {{"UI/Harbour", "{}"}});
    ServeManifests("stable_1");
    Client client(folder, server);
    const auto assets = client.services->Resolve<AssetManager>();
    assets->AssetUrlBase = server.Url();
    const auto group = New<AssetGroup>();
    group->bundles = server.Manifest()->Bundles();
    const auto downloads = New<ContentDownloadManager>(
        ContentDownloadManager::Services{.Clock = *client.services->Resolve<IClock>(),
                                         .Assets = assets,
                                         .Files = client.services->Resolve<ContentFiles>(),
                                         .Preferences = client.services->Resolve<Engine::Preferences>(),
                                         .Network = [] { return Engine::Reachability::None; }});
    std::vector<std::string> questions, news;
    const auto controller = New<ProgressController>();
    controller->SetShouldRetry([&](const auto& title, const auto&) {
        questions.push_back(title->ToString());
        return CompletedTask(true);
    });
    Subscriber listener;
    listener.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                             [&](const AssetDownloadEvent& event) { news.push_back(event.Status + event.Error); });
    server.HangUps = 3;
    const auto download = [&](ProgressCallback progress) { return downloads->DownloadGroupsAsync({group}, progress); };
    client.Await(DownloadOnLoadingScreen(*client.services->Resolve<IClock>(), "session", controller, download));
    EXPECT_THAT(questions, ElementsAre(BuiltInLocStrings::NETWORK_ERROR->ToString()));
    EXPECT_THAT(news, ElementsAre("start", "update", "errorConnectionFailed", "start", "complete"));
    EXPECT_TRUE(assets->Files->IsUnpacked(*group->bundles[0]));
}

TEST_F(AssetDownloadsTest, FailedBackgroundDownloadsAreRetriedAtGrowingIntervals) {
    server.AddBundle("town", {{"UI/Harbour", "{}"}}, {}, false);
    server.AddBundle("city", {{"UI/Market", "{}"}}, {}, false);
    const std::string town = server.ContentOf("town_1");
    server.Serve("/town_1", town.substr(1));
    ManualClock clock;
    AssetClient client(folder, server);
    const auto downloads =
        New<ContentDownloadManager>(ContentDownloadManager::Services{.Clock = clock, .Assets = client.Assets});
    downloads->StartBackgroundDownload();
    const auto requestsAfter = [&](double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        do
            for (int32_t frame = 0; frame < 20; ++frame) {
                downloads->Update(0);
                client.Frame();
            }
        while (client.Assets->Downloader->IsDownloading());
        return server.TakeRequests();
    };
    EXPECT_THAT(requestsAfter(0), ElementsAre("/town_1"));
    EXPECT_THAT(requestsAfter(9), IsEmpty());
    EXPECT_THAT(requestsAfter(1), ElementsAre("/city_1", "/town_1"));
    EXPECT_THAT(requestsAfter(10), ElementsAre("/town_1"));
    EXPECT_THAT(requestsAfter(19), IsEmpty());
    server.Serve("/town_1", town);
    EXPECT_THAT(requestsAfter(1), ElementsAre("/town_1"));
    EXPECT_THAT(requestsAfter(3600), IsEmpty());

    server.AddPackage("both", {"town", "city"}, {});
    client.Assets->RemoteManifest["stableManifest"] = server.Manifest();
    downloads->StartBackgroundDownload();
    EXPECT_THAT(requestsAfter(0), IsEmpty()) << "the player has all that is in it";
}

struct RecordingTelemetry final : Object, IClientTelemetry {
    void StartupTiming(const std::string&, TimeSpan) override {}
    void DailyRetention(int32_t) override {}
    void Performance(const std::string&, const Fields&) override {}
    void ClientException(const std::string&, const std::string&, bool, const std::string&, const std::string&,
                         const std::string&) override {}
    void LogEvent(const Ref<TelemetryEvent>& event) override {
        const JsonObject& details = event->AdditionalDetails;
        const auto text = [&](const char* key) { return details[key].IsNull() ? "" : details[key].As<std::string>(); };
        records.push_back(event->EventType == TelemetryType::DownloadAsset
                              ? text("group") + " " + text("status") + " " + text("elapsed_seconds")
                              : text("event_type"));
    }
    bool IsNetworkGood() const override { return true; }
    void Flush() override { records.push_back("flushed"); }
    std::vector<std::string> records;
};

TEST(DownloadTelemetryTest, ReportsDurationsWithoutPauses) {
    SynchronizationContext main;
    const SynchronizationContext::Scope scope(main);
    const auto publish = [](const auto& event) { PublishGlobal(Sim::ClientEventDomains::Presentation(), event); };
    ManualClock clock;
    const auto telemetry = New<RecordingTelemetry>();
    const auto reports = New<DownloadTelemetry>(telemetry);
    const TaskCompletionSource<DownloadError> end;
    const Task<bool> download =
        DownloadOnLoadingScreen(clock, "initial", nullptr, [&](const ProgressCallback&) { return end.GetTask(); });
    publish(OBBUnpackStartedEvent());
    clock.Advance(TimeSpan::FromSeconds(2));
    publish(AppStateChangedEvent{AppStateChange::Paused});
    clock.Advance(TimeSpan::FromSeconds(100));
    publish(AppStateChangedEvent{AppStateChange::Unpaused});
    publish(OBBUnpackCompletedEvent{5});
    clock.Advance(TimeSpan::FromSeconds(1));
    end.SetResult(DownloadError::None);
    while (!download.HasEnded()) main.Pump();
    EXPECT_THAT(telemetry->records, ElementsAre("initial start 0.00", "download_ota_start", "obb start 0.00",
                                                "decompress_start", "obb paused 2.00", "flushed", "obb unpaused 2.00",
                                                "obb complete 2.00", "initial complete 3.00", "download_ota_end"));
}

// Starts a download of all bundles that gets stuck. Tests control the clock.
struct StalledDownloadTest : AssetDownloadsTest {
    StalledDownloadTest() {
        server.AddBundle("town", {{"UI/Harbour", "{}"}});
        client.emplace(folder, server);
        manager = New<ContentDownloadManager>(ContentDownloadManager::Services{
            .Clock = clock,
            .Assets = client->Assets,
            .Preferences = New<Engine::Preferences>(folder + "/p", clock, client->Main),
            .Network = [] { return Engine::Reachability::LocalArea; }});
        server.IsStuck = true;
        download = manager->DownloadAllContentAsync(nullptr);
        Wait(0);
    }
    ~StalledDownloadTest() override { server.IsStuck = false; }

    void Wait(double seconds) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        for (int i = 0; i < 20; ++i) client->Frame();
    }
    void PublishAppState(AppStateChange change) {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{change});
        Wait(0);
    }

    ManualClock clock;
    std::optional<AssetClient> client;
    Ref<ContentDownloadManager> manager;
    Task<DownloadError> download;
};

TEST_F(StalledDownloadTest, IsRetriedOnce) {
    Wait(9);
    Wait(2);
    server.IsStuck = false;
    EXPECT_EQ(client->Await(download), DownloadError::None);
    EXPECT_EQ(client->Await(client->Assets->LoadAssetBundle("town")).size(), 1);
}

TEST_F(StalledDownloadTest, TimesOutUnlessTheGameIsPaused) {
    PublishAppState(AppStateChange::Paused);
    Wait(100);
    PublishAppState(AppStateChange::Unpaused);
    clock.Advance(TimeSpan::FromSeconds(100)); // the device sleeps, and the game is only notified afterwards
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AppStateChangedEvent{AppStateChange::Paused});
    PublishAppState(AppStateChange::Unpaused);
    Wait(11);
    EXPECT_FALSE(download.HasEnded());
    Wait(5);
    EXPECT_EQ(client->Await(download), DownloadError::ConnectionFailed);
    EXPECT_FALSE(client->Assets->Downloader->IsDownloading());
}

TEST_F(StalledDownloadTest, ClosingTheGameIsNotAnError) {
    Engine::Templates templates(folder);
    Engine::Assets pictures(folder);
    const auto loader = New<ShippedAssetLoader>(templates, pictures, client->Main);
    loader->DownloadIfMissing = [&](const std::string& name) { return client->Assets->FetchAsset(name); };
    const DeferredClient::Testing::LogWatch errors(Core::LoggingLevel::Error);
    loader->Load(TypeOf<Engine::Picture>(), "UI/Harbour", client->Assets, [](const Ref<Object>&) { ADD_FAILURE(); });
    Wait(0);
    PublishAppState(AppStateChange::Exiting);
    EXPECT_THAT(errors.Messages(), IsEmpty());
}

TEST(MissingContentTest, PackagesAreDownloadedIfHalfOfThemIsMissing) {
    const auto files = New<AssetFileCache>(testing::TempDir() + "no_assets");
    const auto make = [](const std::string& name, int64_t size, auto entry) {
        entry->name = entry->hash = name;
        entry->size = size;
        return entry;
    };
    const auto a = make("a", 10, New<BundleEntry>()), b = make("b", 20, New<BundleEntry>());
    const auto package = make("p", 61, New<PackageEntry>());
    package->bundles = {a, b};
    const auto group = New<AssetGroup>();
    group->packages = {package};
    const auto missing = [&] {
        std::string names;
        for (const auto& entry : FindMissingContent(*files, {nullptr, group}).ToDownload) names += entry->name;
        return names;
    };
    EXPECT_EQ(missing(), "p");
    package->size = 62; // now, less than half of the package is missing
    EXPECT_EQ(missing(), "ba");
    package->files = {{.path = "x", .size = 1}};
    EXPECT_EQ(missing(), "p");
}

} // namespace
} // namespace Brackwen::Client::Testing
