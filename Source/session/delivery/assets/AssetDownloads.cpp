#include "session/delivery/assets/AssetDownloads.h"

#include "content/patches/Logger.h"
#include "core/config/QzConfig.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Format.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/assets/GearUtils.h"
#include "screens/assets/ShippedAssetLoader.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "session/LoginFlow.h"
#include "session/delivery/assets/LiveopsAssets.h"
#include "session/diagnostics/LoginTelemetry.h"

namespace Brackwen::Client {

Task<> AssetDownloads::LoadManifests(Ref<ClientConfig> config) {
    const TimeSpan start = _services.Clock.Elapsed();
    try {
        co_await ReportFetch(_services.Container.Lock(), "asset_manifest", TelemetryType::LoginTimingEnd,
                             [&] { return _services.Manifests->LoadManifests(config); });
    } catch (const Exception& e) {
        _services.Diagnostics->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "fetch_asset_manifest", e.Message());
        throw FetchAssetManifestException("Fetch asset manifest ended with failure", std::current_exception());
    }
    _services.Assets->CleanupCacheFromManifest();
    Core::QzLogger::LogNormal("LoginFlow", "[Content] Loading the asset manifest took {0} ms",
                              (_services.Clock.Elapsed() - start).TotalMilliseconds());
    _services.Assets->ProvideAssets();
}

// If the manifests turn out to be outdated during the download, restarts it with the new manifests.
Task<DownloadError> AssetDownloads::DownloadInitialAssets(Ref<ClientConfig> config, ProgressCallback progress) {
    const Task<DownloadError> download = _services.Downloads->InitialDownloadAsync(progress);
    const Task<bool> hasChanged = _services.Manifests->HasChanged();
    const Task<> first = co_await WhenAny({download, hasChanged});
    if (first != hasChanged || !hasChanged.Result()) co_return co_await download;
    _services.Assets->Downloader->CancelAllDownloads();
    co_await download.End();
    co_await LoadManifests(config);
    co_return co_await _services.Downloads->InitialDownloadAsync(progress);
}

// Offline, loading continues in the background, so that the player neither waits for a network nor sees an error
// without one.
Task<> AssetDownloads::WaitIfOnline(const Task<>& loading) const {
    if (_services.IsPlayingOnline) return loading;
    DeferredClient::ForgetTask(ContinueWith(loading, [](const Task<>& loaded) {
        if (loaded.HasFailed())
            Core::QzLogger::LogNormal("LoginFlow", "[Content] Offline play goes on without some assets: {0}",
                                      MessageOf(loaded.Failure()));
    }));
    return CompletedTask();
}

Task<> AssetDownloads::LoadInitialAssets() {
    const Ref<ClientConfig> config = _services.Container.Lock()->Resolve<ClientConfig>();
    if (_services.Assets->DisableAssetBundles || config->AssetManifestPath.empty()) return CompletedTask();
    return WaitIfOnline(_stableAssets = LoadStableAssets(config));
}

// Reports a full disk before the player is notified, because after that the player can only exit the game.
static Task<DownloadError> ReportFullDisk(Task<DownloadError> download, Ref<CrashlyticsDebugger> diagnostics) {
    const DownloadError error = co_await download;
    if (error == DownloadError::DiskFull) {
        Core::QzLogger::LogError("LoginFlow", "'download_ota_end' exception: {0}", BuiltInLocStrings::DISK_FULL);
        diagnostics->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "download_ota", std::string(NameOf(error)));
    }
    co_return error;
}

Task<> AssetDownloads::LoadStableAssets(Ref<ClientConfig> config) {
    const Ref<AssetManager> assets = _services.Assets;
    assets->AssetUrlBase = config->AssetUrlBase + "/";
    co_await LoadManifests(config);
    co_await DownloadOnLoadingScreen(_services.Clock, "initial", Progress(), [this, config](ProgressCallback progress) {
        return ReportFullDisk(DownloadInitialAssets(config, std::move(progress)), _services.Diagnostics);
    });
    const TimeSpan start = _services.Clock.Elapsed();
    if (assets->BuiltinManifest) co_await LoadBundles(assets->BuiltinManifest->Bundles());
    co_await LoadBundles(assets->RemoteManifest.At(STABLE_MANIFEST)->Bundles());
    Core::QzLogger::LogNormal("DownloadInitialAssetsActionBlock", "Preload initial assets finished cost: {0}",
                              (_services.Clock.Elapsed() - start).TotalSeconds());
}

Ref<ProgressController> AssetDownloads::Progress() const {
    const Ref<Core::Container> container = _services.Container.Lock();
    if (!_services.IsPlayingOnline || !container->Has<LoginFlow>()) return nullptr;
    const auto login = container->Resolve<LoginFlow>();
    return login->NumberOfCompletedTasks() < login->TotalNumberOfTasks() ? login->Progress : nullptr;
}

Task<> AssetDownloads::LoadBundles(std::vector<Ref<BundleEntry>> bundles) {
    std::vector<Task<>> loading;
    for (const Ref<BundleEntry>& bundle : bundles) loading.push_back(_services.Assets->LoadAssetBundle(bundle->name));
    try {
        co_await WhenAll(loading);
    } catch (const Exception&) {
        static constexpr const char* cFailure = "Cannot complete all of the requests to preload initial assets";
        _services.Diagnostics->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "preload_initial_bundles", cFailure);
        throw IOException(cFailure, std::current_exception());
    }
}

// Loads newer assets if the manifests have changed since LoadInitialAssets. This must happen before the game starts,
// because assets don't change while they are in use.
Task<> AssetDownloads::LoadNewerAssets() {
    const auto shouldLoad = [this] {
        const Task<bool>& hasChanged = _services.Manifests->HasChanged();
        return !_isPreloading && hasChanged && hasChanged.HasEnded() && hasChanged.Result();
    };
    if (!shouldLoad()) co_return;
    // Checks again after the wait, because LoadInitialAssets may have loaded the newer version itself, or an offline
    // player may have started playing.
    co_await _stableAssets.End();
    if (!shouldLoad()) co_return;
    try {
        co_await LoadStableAssets(_services.Container.Lock()->Resolve<ClientConfig>());
    } catch (const FetchAssetManifestException& e) {
        Core::QzLogger::LogWarning("LoginFlow", "[Content] The game goes on with the known assets: {0}", e.Message());
    }
}

Task<> AssetDownloads::LoadSessionAssets(Ref<MetaSimulation> sim) {
    return WaitIfOnline(LoadLiveopsAssets(std::move(sim)));
}

Task<> AssetDownloads::LoadLiveopsAssets(Ref<MetaSimulation> sim) {
    co_await LoadNewerAssets();
    const Ref<AssetManager> assets = _services.Assets;
    const Ref<AssetManifest>* manifest = assets->RemoteManifest.Find(LIVEOPS_MANIFEST);
    if (!manifest) co_return;
    // If the manifest has an "Init" group, missing bundles outside of it are downloaded later.
    const Ref<AssetGroup> init = (*manifest)->GetDownloadGroupByName("Init");
    const auto mayWait = [&](const Ref<BundleEntry>& bundle) {
        return init && !init->bundles.empty() && !std::ranges::count(init->bundles, bundle->hash, &BundleEntry::hash);
    };
    const auto group = New<AssetGroup>("session");
    _countBundles = 0;
    for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, **manifest)) {
        if (assets->Files->IsUnpacked(*bundle)) continue;
        const bool isMissing = !assets->Files->IsReadyToUnpack(*bundle);
        if (isMissing && mayWait(bundle)) continue;
        group->bundles.push_back(bundle);
        _countBundles += isMissing;
    }
    if (_countBundles != 0)
        for (const auto& [name, each] : assets->RemoteManifest)
            for (const Ref<PackageEntry>& package : each->Packages())
                if (!assets->Files->IsUnpacked(*package)) group->packages.push_back(package);
    const auto download = [this, group](ProgressCallback progress) {
        return _services.Downloads->DownloadGroupsAsync({group}, std::move(progress));
    };
    if (group->bundles.empty() || !co_await DownloadOnLoadingScreen(_services.Clock, "session", Progress(), download))
        co_return;
    DCC::Shared::Logger::Log(Format("Downloaded {0} liveops asset bundles successfully", _countBundles));
    DeferredClient::ForgetTask(_services.Downloads->BackgroundDownloadAllContent());
}

void AssetDownloads::StartBackgroundDownload() {
    if (_services.Assets->DisableAssetBundles) return;
    _isPreloading = true;
    _services.Downloads->StartBackgroundDownload();
}

static Ref<AssetDownloads> MakeDownloads(Container& services, const AssetDownloadHost& host) {
    const auto clock = services.Resolve<IClock>(); // the container keeps it alive
    const auto http = services.Resolve<Engine::IQzHttpClient>();
    const auto assets = services.Resolve<AssetManager>();
    const auto downloads = New<ContentDownloadManager>(
        ContentDownloadManager::Services{.Clock = *clock,
                                         .Assets = assets,
                                         .Files = services.Resolve<ContentFiles>(),
                                         .Preferences = services.Resolve<Engine::Preferences>(),
                                         .Network = [] { return Engine::Device::ThisOne().GetReachability(); },
                                         .Expansion = host.Expansion});
    const auto updates = services.Resolve<DeferredClient::IFrameUpdateRegistry>();
    updates->RegisterForUpdate(assets->Downloader);
    updates->RegisterForUpdate(downloads);
    if (services.Has<IAssetLoader>())
        if (const auto loader = services.Resolve<IAssetLoader>().As<ShippedAssetLoader>())
            loader->DownloadIfMissing = [weakAssets = WeakRef<AssetManager>(assets)](const std::string& name) {
                const Ref<AssetManager> known = weakAssets.Lock();
                return known ? known->FetchAsset(name) : CompletedTask();
            };
    if (services.Has<QzAudioManager>())
        services.Resolve<QzAudioManager>()->DownloadIfMissing = [weakAssets =
                                                                     WeakRef<AssetManager>(assets)](std::string bank) {
            const Ref<AssetManager> known = weakAssets.Lock();
            return known ? known->FetchSounds(std::move(bank)) : CompletedTask();
        };
    const auto version = services.Resolve<Config::QzConfig>()->GetValue<std::string>("bundleVersion");
    return New<AssetDownloads>(AssetDownloads::Services{
        .Clock = *clock,
        .Assets = assets,
        .Downloads = downloads,
        .Manifests = New<ManifestLoader>(*clock, http, assets, host.PlayerFolder, version),
        .Diagnostics = services.Resolve<CrashlyticsDebugger>(),
        .Reports =
            services.Has<IClientTelemetry>() ? New<DownloadTelemetry>(services.Resolve<IClientTelemetry>()) : nullptr,
        .Container = RefTo(&services),
        .IsPlayingOnline = host.IsPlayingOnline});
}

void InstallAssetDownloads(Container& services, const AssetDownloadHost& host) {
    services.AddSingle<AssetManager>([host](Container& c) {
        const auto assets = New<AssetManager>(AssetManager::Services{.Clock = *c.Resolve<IClock>(),
                                                                     .Http = c.Resolve<Engine::IQzHttpClient>(),
                                                                     .PlayerFolder = host.PlayerFolder,
                                                                     .BuiltinFolder = host.BuiltinFolder,
                                                                     .Templates = host.Templates,
                                                                     .Media = host.Media,
                                                                     .Animations = host.Animations,
                                                                     .Preferences = c.Resolve<Engine::Preferences>()});
        assets->DisableAssetBundles = host.DisableAssetBundles;
        const auto overrides = c.Resolve<Config::QzConfig>()->GetValueAsList<std::string>("asset_overrides");
        for (const std::string& name : overrides.value_or(std::vector<std::string>())) assets->AssetOverrides.Add(name);
        return assets;
    });
    services.AddSingle<ContentFiles>(
        [host](Container& c) { return New<ContentFiles>(c.Resolve<AssetManager>(), host.InstalledFiles); });
    services.AddSingle<DynamicAssetDownloadManager>(
        [](Container& c) { return New<DynamicAssetDownloadManager>(c.Resolve<AssetManager>()); });
    services.AddSingle<GearUtils>(
        [](Container& c) { return New<GearUtils>(c.Resolve<DynamicAssetDownloadManager>()); });
    services.AddSingle<IAssetDownloads>([host](Container& c) { return MakeDownloads(c, host); });
}

} // namespace Brackwen::Client
