// Downloads asset bundles from a local server.
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/Kills.h"
#include "engine/device/DiskFullException.h"
#include "engine/device/Files.h"
#include "runtime/IsCausedBy.h"
#include "runtime/io/ByteWriter.h"
#include "runtime/io/Files.h"
#include "screens/assets/ContentFiles.h"
#include "screens/assets/DynamicAssetDownloads.h"
#include "screens/assets/ExpansionFiles.h"

#include <gmock/gmock.h>

#include <csignal>
#include <filesystem>
#include <random>
#include <sys/wait.h>

namespace Brackwen::Client::Testing {
namespace {

using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

std::string NewFolder(const std::string& name) {
    const std::string folder = testing::TempDir() + name;
    std::filesystem::remove_all(folder);
    return folder;
}

std::vector<std::string> FilesBelow(const std::string& folder) {
    std::vector<std::string> files;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file()) files.push_back(file.path().lexically_relative(folder));
    return files;
}

std::string TextOf(const std::vector<uint8_t>& bytes) { return {bytes.begin(), bytes.end()}; }

TEST(BundleDownloadTest, BundlesAreDownloadedOnceAndStayOpenWhileUsed) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}, {"UI/Market", "fish"}}, {"fonts", "nobody has this"});
    server.AddBundle("fonts", {{"Lato", "glyphs"}}, {"town"}, false); // the two bundles depend on each other
    const std::string folder = NewFolder("bundles");
    {
        AssetClient client(folder, server);
        server.HangUps = 2;
        auto first = client.Assets->LoadAssetBundle("TOWN"), second = client.Assets->LoadAssetBundle("town");
        OpenBundles town = client.Await(first);
        EXPECT_EQ(town, client.Await(second));
        ASSERT_EQ(town.size(), 2);
        EXPECT_EQ(town[0]->Load("UI/Market"), "fish");
        EXPECT_EQ(town[0]->Load("UI/Harbour"), "ships");
        EXPECT_THROW(town[0]->Load("UI/Church"), KeyNotFoundException);
        EXPECT_EQ(town[1]->Name(), "fonts");
        EXPECT_EQ(server.TakeRequests().size(), 4); // two downloads, and two failed attempts

        const WeakRef<AssetBundle> known = town[0];
        EXPECT_EQ(client.Await(client.Assets->LoadAssetBundle("town"))[0], town[0]);
        first = second = {};
        town.clear();
        client.Frame();
        EXPECT_FALSE(known.IsAlive());
    }
    AssetClient next(folder, server);
    EXPECT_EQ(next.Await(next.Assets->LoadAssetBundle("town")).size(), 2);
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    EXPECT_THAT(
        FilesBelow(folder + "/DownloadableContent"),
        UnorderedElementsAre("assets/town_1", "assets/fonts_1", "meta/unpacked/town_1", "meta/unpacked/fonts_1"));
}

TEST(BundleDownloadTest, FailedDownloadsCanBeRepeated) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    AssetClient client(NewFolder("failures"), server);
    const auto load = [&] { return client.Await(client.Assets->LoadAssetBundle("town")); };
    std::exception_ptr cause;
    const auto failure = [&]() -> std::string {
        try {
            load();
            return "";
        } catch (const IOException& e) {
            cause = e.Cause();
            return e.Message();
        }
    };
    server.HangUps = 3;
    EXPECT_THAT(failure(), HasSubstr("Failed to load asset: town\nDownload error: "));
    EXPECT_EQ(server.TakeRequests().size(), 3);

    server.Serve("/town_1", "too short");
    EXPECT_THAT(failure(), HasSubstr("File size mismatch for " + server.Url() + "town_1. Expected:"));
    EXPECT_EQ(server.TakeRequests().size(), 1);
    const std::string file = client.Assets->Files->GetCachePath(*client.Assets->GetBundleEntryByName("town"), false);
    std::filesystem::create_symlink("/dev/full", file + ".part");
    failure();
    EXPECT_TRUE(IsCausedBy<Engine::DiskFullException>(cause));
    EXPECT_EQ(server.TakeRequests().size(), 1) << "the download mustn't be repeated if the disk is full";
    // A file with the correct size but invalid content must be removed from the cache.
    server.Serve("/town_1", std::string(static_cast<size_t>(client.Assets->GetBundleEntryByName("town")->size), 'x'));
    EXPECT_THAT(failure(), HasSubstr("Unpacking error: "));
    EXPECT_THAT(FilesBelow(client.Assets->Files->GetCacheDir()), IsEmpty());

    AssetServer repaired;
    repaired.AddBundle("town", {{"UI/Harbour", "ships"}});
    client.Assets->AssetUrlBase = repaired.Url();
    EXPECT_EQ(load()[0]->Load("UI/Harbour"), "ships");
    client.Frame();
    const std::string unpacked = client.Assets->Files->GetCachePath(*client.Assets->GetBundleEntryByName("town"), true);
    std::string damaged = ReadTextFile(unpacked);
    damaged[12] = 'x'; // the length of the first name
    Engine::WriteFileWhole(unpacked, damaged);
    EXPECT_THROW(load(), FormatException);
    EXPECT_EQ(load()[0]->Load("UI/Harbour"), "ships");
    EXPECT_THROW(client.Await(client.Assets->LoadAssetBundle("village")), IOException);
}

// Phones cut off network access for games in the background.
TEST(BundleDownloadTest, DownloadsAreNotRepeatedWhileTheGameIsPaused) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    AssetClient client(NewFolder("paused"), server);
    server.HangUps = 1000;
    const Task<OpenBundles> town = client.Assets->LoadAssetBundle("town");
    client.Assets->Downloader->Update(0);
    client.Assets->Downloader->IsPaused = true;
    while (server.HangUps == 1000) client.Frame();
    for (int32_t frame = 0; frame < 100; ++frame) client.Frame();
    server.HangUps = 0;
    client.Assets->Downloader->IsPaused = false;
    EXPECT_EQ(client.Await(town)[0]->Load("UI/Harbour"), "ships");
}

TEST(BundleDownloadTest, ValidateReportsMissingAndDamagedFiles) {
    AssetServer server;
    for (const char* name : {"good", "poor", "broken", "missing"}) server.AddBundle(name, {{"Sign", name}});
    AssetClient client(NewFolder("faults"), server);
    AssetFileCache& files = *client.Assets->Files;
    const auto write = [&](const char* hash, const std::string& content) {
        Engine::WriteFileWhole(files.GetCachePathForKey(std::string("assets/") + hash), content);
    };
    write("good_1", PackAssets({{"Sign", "x"}}));
    write("poor_1", PackAssets({{"Other", "x"}}));
    write("broken_1", PackAssets({{"Sign", "a long text"}}).substr(0, 30));
    EXPECT_THAT(client.Assets->Validate(*client.Assets->RemoteManifest.At("stableManifest")),
                ElementsAre("poor:poor_1 does not contain Sign", "broken:broken_1 could not be loaded",
                            "missing:missing_1 not found"));
}

TEST(BundleDownloadTest, ShutdownEndsRunningDownloads) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    server.IsStuck = true; // otherwise, the download could end before Shutdown()
    const std::string folder = NewFolder("restart");
    const DeferredClient::Testing::LogWatch errors(Core::LoggingLevel::Error);
    Task<OpenBundles> first, second;
    {
        AssetClient client(folder, server);
        first = client.Assets->LoadAssetBundle("town");
        second = client.Assets->LoadAssetBundle("town");
        client.Assets->Downloader->Update(0);
        client.Assets->Shutdown();
        EXPECT_THROW(client.Await(first), IOException);
        EXPECT_THROW(client.Await(second), IOException);
        EXPECT_THAT(errors.Messages(), IsEmpty()) << "closing the game isn't an error";
    }
    server.IsStuck = false;
    AssetClient next(folder, server);
    EXPECT_EQ(next.Await(next.Assets->LoadAssetBundle("town")).size(), 1);
}

TEST(BundleDownloadTest, APackageProvidesItsBundlesAndFiles) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    server.AddBundle("fonts", {{"Lato", "glyphs"}}, {}, false);
    server.AddPackage("sounds", {"town", "fonts"}, {{"banks/town.bank", "gulls"}, {"banks/room.bank", "balls"}});
    server.AddPackage("more", {"fonts", "town", "fonts"}, {{"banks/room.bank", "other balls"}});
    const std::string folder = NewFolder("packages");
    AssetClient client(folder, server);
    const auto files = New<ContentFiles>(client.Assets, StreamingAssets(folder));
    EXPECT_FALSE(files->LoadFileDataAsync("banks/none.bank"));
    // Downloads the first package that has this file.
    const Task<ContentFiles::Bytes> later = files->LoadFileDataAsync("banks/room.bank");
    const auto more = client.Assets->Content->RequestContent(
        client.Assets->RemoteManifest.At("stableManifest")->GetPackageByName("more"));
    EXPECT_THAT(TextOf(client.Await(later)), testing::EndsWith("balls"));
    EXPECT_TRUE(client.Await(more->AsyncTask));
    EXPECT_EQ(client.Await(client.Assets->LoadAssetBundle("town"))[0]->Load("UI/Harbour"), "ships");
    // The bundles weren't downloaded separately.
    EXPECT_THAT(server.TakeRequests(), UnorderedElementsAre("/sounds_1", "/more_1"));

    const std::string whole = server.ContentOf("sounds_1");
    // Damages the file, and prevents the package from being downloaded again.
    client.Assets->Files->Write("banks/room.bank", {});
    server.Serve("/sounds_1", "short");
    EXPECT_EQ(TextOf(client.Await(files->LoadFileDataAsync("banks/town.bank"))), "gulls");
    EXPECT_THROW(client.Await(files->LoadFileDataAsync("banks/room.bank")), IOException);
    server.Serve("/sounds_1", whole);
    server.TakeRequests();

    AssetClient blockingClient(NewFolder("packages_now"), server);
    const auto blockingFiles = New<ContentFiles>(blockingClient.Assets, StreamingAssets(folder));
    EXPECT_EQ(TextOf(*blockingFiles->LoadFileData("banks/room.bank")), "balls");
    EXPECT_EQ(TextOf(*blockingFiles->LoadFileData("banks/town.bank")), "gulls");
    EXPECT_EQ(server.TakeRequests().size(), 1);
    EXPECT_EQ(blockingClient.Assets->LoadImmediate(*blockingClient.Assets->GetBundleEntryByName("fonts"))->Load("Lato"),
              "glyphs");
}

// An HTTP client whose requests wait until the test answers them.
struct Web final : Object, Engine::IQzHttpClient {
    Task<Engine::QzHttpResponse> StartRequest(Engine::QzHttpRequest, CancellationToken) override {
        return Requests.emplace_back().GetTask();
    }
    std::deque<TaskCompletionSource<Engine::QzHttpResponse>> Requests;
};

TEST(BundleDownloadTest, TheMostImportantDownloadStartsInTheFrameInWhichOneEnds) {
    SynchronizationContext main;
    const SynchronizationContext::Scope scope(main);
    const auto web = New<Web>();
    const auto downloader = New<ContentDownloader>(AssetClient::sClock, web);
    const std::string folder = NewFolder("queue") + "/";
    const auto request = [&](const std::string& file, int32_t priority) {
        return downloader->RequestDownload(
            {.url = "https://example.com/" + file, .outputPath = folder + file, .priority = priority});
    };
    for (const char* file : {"a", "b", "c", "d", "e"}) request(file, 1);
    downloader->Update(0);
    EXPECT_EQ(web->Requests.size(), 3);
    const auto urgent = request("urgent", 2);
    Engine::WriteFileWhole(folder + "b", "ships");
    web->Requests[1].SetResult({});
    main.Pump();
    EXPECT_EQ(web->Requests.size(), 4);
    EXPECT_EQ(urgent->GetStatus(), ContentDownloadRequestStatus::Started);

    web->Requests[0].SetFailure(std::make_exception_ptr(Engine::DiskFullException()));
    main.Pump();
    EXPECT_EQ(web->Requests.size(), 4) << "an outage must not end all downloads in one frame";
    downloader->Update(0);
    EXPECT_EQ(web->Requests.size(), 5);
    downloader->CancelAllDownloads();
    for (const auto& each : web->Requests) each.TrySetCancelled();
    main.Pump();
    EXPECT_EQ(web->Requests.size(), 5);
}

TEST(BundleDownloadTest, AtMostFourWebFilesDownloadAtATime) {
    SynchronizationContext main;
    const SynchronizationContext::Scope scope(main);
    const auto web = New<Web>();
    const auto assets = New<AssetManager>(
        AssetManager::Services{.Clock = AssetClient::sClock, .Http = web, .PlayerFolder = NewFolder("web")});
    std::vector<Task<Ref<DataAsset>>> files;
    for (int32_t file = 0; file < 6; ++file) files.push_back(assets->LoadData("https://example.com/portrait"));
    EXPECT_EQ(web->Requests.size(), 4);
    web->Requests[2].SetResult({.Content = "a face"});
    main.Pump();
    EXPECT_TRUE(files[2].HasEnded());
    EXPECT_EQ(web->Requests.size(), 5);
    assets->Shutdown();
    EXPECT_TRUE(files[5].WasCancelled());
    for (const size_t request : {0, 1, 3, 4}) web->Requests[request].SetResult({});
    main.Pump();
    EXPECT_EQ(web->Requests.size(), 5);
    EXPECT_TRUE(AssetManager::IsWebAddress("/https://example.com/portrait"))
        << "a slash before the address must be ignored";
}

TEST(BundleDownloadTest, TheBundlesOfARoomAreDownloadedOnRequest) {
    AssetServer server;
    server.AddBundle("harbour", {{"UI/Rooms/Harbour", "ships"}}, {"fonts", "sounds"});
    server.AddBundle("fonts", {{"Lato", "glyphs"}});
    server.AddBundle("sounds", {{"Gulls", "kiu"}});
    server.AddBundle("garden", {{"UI/Rooms/Garden", "roses"}});
    AssetClient client(NewFolder("rooms"), server);
    client.Await(client.Assets->LoadAssetBundle("fonts"));
    server.TakeRequests();
    const auto downloads = New<DynamicAssetDownloadManager>(client.Assets);
    const std::vector<std::string> names{"Rooms/Harbour", "nobody has this"};
    EXPECT_TRUE(downloads->DownloadsNeeded(names));
    EXPECT_FALSE(downloads->FinishedToDownloadBundlesForTemplates(names));
    const auto room = downloads->FindOrCreateDynamicDownloadRequest(names);
    EXPECT_EQ(room, downloads->FindOrCreateDynamicDownloadRequest(names));
    EXPECT_LT(room->DownloadSize(), downloads->GetAssetBundleDownloadSize(names));
    using enum DynamicAssetDownloadRequest::RequestState;
    for (const auto& [hangUps, outcome] : {std::pair{6, Error}, {0, Finished}}) {
        server.HangUps = hangUps;
        room->StartDownloading();
        EXPECT_LT(room->Progress(), 1);
        while (room->State() == Downloading) client.Frame();
        EXPECT_EQ(room->State(), outcome);
    }
    EXPECT_EQ(room->Progress(), 1);
    EXPECT_TRUE(downloads->FinishedToDownloadBundlesForTemplates(names));
    EXPECT_FALSE(downloads->FindOrCreateDynamicDownloadRequest(names)->NeedsDownload());

    EXPECT_TRUE(downloads->FindOrCreateDynamicDownloadRequest({"Rooms/Garden"})->NeedsDownload());
    client.Await(client.Assets->LoadAssetBundle("garden")); // downloads the bundle without using the request
    EXPECT_FALSE(downloads->FindOrCreateDynamicDownloadRequest({"Rooms/Garden"})->NeedsDownload());
}

TEST(BundleDownloadTest, TwoManifestsMayContainTheSameBundle) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    AssetClient client(NewFolder("shared"), server);
    const auto other = AssetManifest::Create(R"({"streamingFiles": [], "packages": [], "groups": {}, "bundles": [],
        "dynamicBundles": [{"name": "town", "hash": "town_2", "size": 9, "assets": ["UI/Market"]}]})");
    client.Assets->RemoteManifest["liveopsManifest"] = other;
    const auto downloads = New<DynamicAssetDownloadManager>(client.Assets);
    const std::vector<std::string> names{"UI/Harbour", "UI/Market"};
    client.Await(client.Assets->LoadAssetBundle("town"));
    EXPECT_FALSE(downloads->DownloadsNeeded(names));

    client.Assets->BuiltinManifest = other;
    EXPECT_FALSE(client.Assets->IsBuiltinAsset("town_2")); // dynamic bundles are never installed with the game
}

TEST(BundleDownloadTest, BundlesInExpansionFilesArentDownloaded) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    server.AddBundle("city", {{"UI/Market", "fish"}});
    server.AddPackage("sounds", {}, {{"banks\\town.bank", "gulls"}}); // written on Windows
    const std::string folder = NewFolder("expansion");
    AssetClient client(folder, server);
    const std::string town = server.ContentOf("town_1");
    ByteWriter file;
    const auto add = [&](const std::string& name, const std::string& content) {
        file.WriteText(name);
        file.Write<int64_t>(static_cast<int64_t>(content.size()));
        file.WriteBytes({reinterpret_cast<const uint8_t*>(content.data()), content.size()});
    };
    file.Write<int32_t>(2);
    add("unknown", "what nobody wants");
    add("town_1", town);
    file.Write<int32_t>(1);
    file.WriteText("sounds_1");
    file.Write<int32_t>(1);
    add("banks\\town.bank", "gulls");
    Engine::WriteFileWhole(folder + "/obb/main.1.bingo.obb",
                           {reinterpret_cast<const char*>(file.Bytes().data()), file.Position()});
    Engine::WriteFileWhole(folder + "/obb/patch.1.bingo.obb", "broken"); // unreadable, so it is skipped

    std::vector<float> progress;
    client.Await(SaveContentFromExpansionFile(client.Assets, {.folder = folder + "/obb", .package = "bingo"},
                                              [&](float part) { progress.push_back(part); }));
    EXPECT_GT(progress.front(), 0);
    EXPECT_LT(progress.back(), 1); // the expansion file doesn't contain the bundle `city`
    EXPECT_EQ(client.Await(client.Assets->LoadAssetBundle("town"))[0]->Load("UI/Harbour"), "ships");
    EXPECT_TRUE(client.Assets->Files->IsUnpacked(*client.Assets->RemoteManifest.At("stableManifest")->Packages()[0]));
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
}

TEST(BundleDownloadTest, CopiesOfInstalledFilesStayCurrent) {
    const std::string folder = NewFolder("copies");
    AssetClient client(folder);
    client.Assets->BuiltinManifest = AssetManifest::Create(R"({"bundles": [], "packages": [], "groups": {},
        "streamingFiles": [{"key": "rules", "sourcePath": "rules.txt", "targetPath": "texts/rules.txt", "size": 5}]})");
    const auto files = New<ContentFiles>(client.Assets, StreamingAssets(folder));
    const std::string copy = client.Assets->Files->GetCachePathForKey("texts/rules.txt");
    for (const char* rules : {"bingo", "lotto"}) {
        Engine::WriteFileWhole(folder + "/rules.txt", rules);
        client.Await(files->SaveStreamingFilesToData());
        EXPECT_EQ(ReadTextFile(copy), rules);
    }
    std::filesystem::remove(copy);
    std::filesystem::create_symlink("/proc/self/mem", copy);
    client.Await(files->SaveStreamingFilesToData());
    EXPECT_EQ(ReadTextFile(copy), "lotto") << "an unreadable copy must be replaced";
}

TEST(BundleDownloadTest, DownloadsCantWriteOutsideTheirFolder) {
    AssetServer server;
    server.AddBundle("town", {{"UI/Harbour", "ships"}});
    server.Serve("/../x", "evil");
    const auto evil = [](const char* hash) { return JsonObject{{"name", hash}, {"hash", hash}, {"size", 4}}; };
    server.Bundles.Add(evil("../x"));
    server.Bundles.Add(evil("/tmp/x"));
    server.AddPackage("sounds", {}, {{"../../x", "evil"}});
    const std::string folder = NewFolder("outside");
    AssetClient client(folder + "/player", server);
    EXPECT_EQ(client.Assets->RemoteManifest.At("stableManifest")->Bundles().size(), 1);
    EXPECT_THAT(client.Assets->RemoteManifest.At("stableManifest")->Packages(), IsEmpty());
    EXPECT_THROW(client.Await(client.Assets->LoadAssetBundle("../x")), IOException);

    const auto entry = New<BundleEntry>(); // an entry that isn't in any manifest
    entry->hash = "../../x";
    EXPECT_THROW(client.Assets->Files->IsUnpacked(*entry), ArgumentException);
    client.Await(client.Assets->LoadAssetBundle("town"));
    for (const std::string& file : FilesBelow(folder)) EXPECT_THAT(file, testing::StartsWith("player/DownloadableC"));
}

// Repeatedly downloads all content and clears the cache.
[[noreturn]] void DownloadUntilKilled(const std::string& folder, const AssetServer& server) {
    for (;;) {
        AssetClient client(folder, server);
        const auto package = client.Assets->RemoteManifest.At("stableManifest")->GetPackageByName("sounds");
        client.Await(client.Assets->LoadAssetBundle("town"));
        client.Await(client.Assets->Content->RequestContent(package)->AsyncTask);
        client.Assets->Files->ClearCache();
    }
}

TEST(BundleDownloadTest, KillingTheGameLeavesNoPartialFiles) {
    AssetServer server;
    const std::string ships(200'000, 's'), gulls(200'000, 'g');
    server.AddBundle("town", {{"UI/Harbour", ships}}, {"fonts"});
    server.AddBundle("fonts", {{"Lato", ships}}, {}, false);
    server.AddPackage("sounds", {"fonts"}, {{"town.bank", gulls}});
    const std::string folder = NewFolder("kills");
    std::minstd_rand random(std::random_device{}());
    for (int32_t kills = 0; kills < KillCount(20); ++kills) {
        const pid_t game = ::fork();
        if (game == 0) {
            const SynchronizationContext::Scope none(nullptr);
            DownloadUntilKilled(folder, server);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10 + random() % 70));
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);

        AssetClient next(folder, server);
        const OpenBundles bundles = next.Await(next.Assets->LoadAssetBundle("town"));
        ASSERT_EQ(bundles.size(), 2);
        EXPECT_EQ(bundles[0]->Load("UI/Harbour"), ships);
        EXPECT_EQ(bundles[1]->Load("Lato"), ships);
        const auto files = New<ContentFiles>(next.Assets, StreamingAssets(folder));
        EXPECT_EQ(TextOf(next.Await(files->LoadFileDataAsync("town.bank"))), gulls);
        next.Assets->CleanupCacheFromManifest();
        for (const std::string& file : FilesBelow(folder)) // no partial files may be left
            EXPECT_THAT(std::filesystem::path(file).filename(), AnyOf("town_1", "fonts_1", "sounds_1", "town.bank"));
    }
}

} // namespace
} // namespace Brackwen::Client::Testing
