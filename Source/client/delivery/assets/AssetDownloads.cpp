#include "client/delivery/assets/AssetDownloads.h"

#include "client/delivery/assets/LiveopsAssets.h"
#include "client/frame/TaskExtensions.h"
#include "client/shell/boot/LoginFlow.h"
#include "client/shell/boot/ShippedAssetLoader.h"
#include "core/config/QzConfig.h"

namespace Brackwen::Client {

Task<> AssetDownloads::LoadManifests(Ref<ClientConfig> config) {
    try {
        co_await _services.Manifests->LoadManifests(config);
    } catch (const Exception& e) {
        _services.Trail->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "fetch_asset_manifest", e.Message());
        throw FetchAssetManifestException("Fetch asset manifest ended with failure", std::current_exception());
    }
    _services.Assets->CleanupCacheFromManifest();
    _services.Assets->ProvideAssets();
}

// If the manifests turn out to be old while it goes on, it begins anew with the right ones.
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

Task<> AssetDownloads::LoadInitialAssets() {
    const Ref<AssetManager> assets = _services.Assets;
    if (assets->DisableAssetBundles) co_return;
    _services.Trail->OnStartLF(ELoginFlowStep::Load_Initial_Assets);
    const Ref<ClientConfig> config = _services.Config();
    assets->AssetUrlBase = config->AssetUrlBase + "/";
    co_await LoadManifests(config);
    co_await DownloadOnLoadingScreen(
        _services.Clock, "initial", _services.Progress(),
        [this, config](ProgressCallback progress) { return DownloadInitialAssets(config, std::move(progress)); });
    if (assets->BuiltinManifest) co_await LoadAll(assets->BuiltinManifest->Bundles());
    co_await LoadAll(assets->RemoteManifest.At(STABLE_MANIFEST)->Bundles());
    _services.Trail->OnFinishLF(ELoginFlowStep::Load_Initial_Assets);
}

Task<> AssetDownloads::LoadAll(std::vector<Ref<BundleEntry>> bundles) {
    std::vector<Task<>> loading;
    for (const Ref<BundleEntry>& bundle : bundles) loading.push_back(_services.Assets->LoadAssetBundle(bundle->name));
    try {
        co_await WhenAll(loading);
    } catch (const Exception& e) {
        _services.Trail->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "preload_initial_bundles", e.Message());
        throw IOException("Cannot complete all of the requests to preload initial assets", std::current_exception());
    }
}

Task<> AssetDownloads::LoadSessionAssets(Ref<Sim::MetaSimulation> sim) {
    const Ref<AssetManager> assets = _services.Assets;
    const Ref<AssetManifest>* manifest = assets->RemoteManifest.Find(LIVEOPS_MANIFEST);
    if (!manifest) co_return;
    _services.Trail->OnStartLF(ELoginFlowStep::Load_Session_Assets);
    const Ref<AssetGroup> init = (*manifest)->GetDownloadGroupByName("Init"); // if there is one, the others come later
    const auto mayWait = [&](const Ref<BundleEntry>& bundle) {
        return init && !init->bundles.empty() && std::ranges::find(init->bundles, bundle) == init->bundles.end();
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
    if (!group->bundles.empty() &&
        co_await DownloadOnLoadingScreen(_services.Clock, "session", _services.Progress(), download))
        DeferredClient::ForgetTask(_services.Downloads->BackgroundDownloadAllContent());
    _services.Trail->OnFinishLF(ELoginFlowStep::Load_Session_Assets);
}

void AssetDownloads::StartBackgroundDownload() {
    if (!_services.Assets->DisableAssetBundles) _services.Downloads->StartBackgroundDownload();
}

static Ref<AssetDownloads> MakeDownloads(Container& services, const AssetDownloadHost& host) {
    const auto clock = services.Resolve<IClock>(); // the container keeps it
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
            loader->Bring = [weakAssets = WeakRef<AssetManager>(assets)](const std::string& name) {
                const Ref<AssetManager> known = weakAssets.Lock();
                return known ? known->BringAsset(name) : CompletedTask();
            };
    const auto version = services.Resolve<Config::QzConfig>()->GetValue<std::string>("bundleVersion");
    const WeakRef<Container> weak = RefTo(&services);
    return New<AssetDownloads>(AssetDownloads::Services{
        .Clock = *clock,
        .Assets = assets,
        .Downloads = downloads,
        .Manifests = New<ManifestLoader>(*clock, http, assets, host.PlayerFolder, version),
        .Trail = services.Resolve<CrashlyticsDebugger>(),
        .Config = [weak] { return weak.Lock()->Resolve<ClientConfig>(); },
        .Progress = [weak]() -> Ref<ProgressController> { // who is playing isn't asked
            const Ref<Container> container = weak.Lock();
            const Ref<LoginFlow> login = container->Has<LoginFlow>() ? container->Resolve<LoginFlow>() : nullptr;
            const bool isLoggingIn = login && login->NumberOfCompletedTasks() < login->TotalNumberOfTasks();
            return isLoggingIn ? login->Progress : nullptr;
        }});
}

void InstallAssetDownloads(Container& services, const AssetDownloadHost& host) {
    services.AddSingle<AssetManager>([host](Container& c) {
        const auto assets = New<AssetManager>(AssetManager::Services{.Clock = *c.Resolve<IClock>(),
                                                                     .Http = c.Resolve<Engine::IQzHttpClient>(),
                                                                     .PlayerFolder = host.PlayerFolder,
                                                                     .BuiltinFolder = host.BuiltinFolder,
                                                                     .Templates = host.Templates,
                                                                     .Pictures = host.Pictures});
        assets->DisableAssetBundles = host.DisableAssetBundles;
        return assets;
    });
    services.AddSingle<ContentFiles>(
        [host](Container& c) { return New<ContentFiles>(c.Resolve<AssetManager>(), host.InstalledFiles); });
    services.AddSingle<IAssetDownloads>([host](Container& c) { return MakeDownloads(c, host); });
}

} // namespace Brackwen::Client
