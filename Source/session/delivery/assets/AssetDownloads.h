#pragma once
// Downloads the assets that the player needs: first those of the game, then those of the player's offers and live
// events, and finally all others in the background. The login uses this class through IAssetDownloads.
//
//     InstallAssetDownloads(services, {.PlayerFolder = folder, .BuiltinFolder = data + "/Bundles", …});
//
//     const auto downloads = services.Resolve<IAssetDownloads>();
//     co_await downloads->LoadInitialAssets();          // throws if no manifest can be loaded
//     co_await downloads->LoadSessionAssets(sim);
//     downloads->StartBackgroundDownload();
//
// These calls complete immediately if the game has no bundles (AssetManager::DisableAssetBundles), or if the
// configuration doesn't specify a manifest. Offline players don't wait for any of them, and play without the assets
// that can't be downloaded.
#include "core/injection/Container.h"
#include "session/delivery/assets/ContentDownloadManager.h"
#include "session/delivery/assets/DownloadTelemetry.h"
#include "session/delivery/assets/ManifestLoader.h"
#include "session/diagnostics/CrashlyticsDebugger.h"

namespace Brackwen::Client {

class AssetDownloads final : public Object, public IAssetDownloads {
public:
    struct Services {
        IClock& Clock;
        Ref<AssetManager> Assets;
        Ref<ContentDownloadManager> Downloads;
        Ref<ManifestLoader> Manifests;
        Ref<CrashlyticsDebugger> Diagnostics;
        Ref<DownloadTelemetry> Reports;     // may be null
        WeakRef<Core::Container> Container; // the client's container, with the configuration and the login
        bool IsPlayingOnline = true;
    };
    explicit AssetDownloads(Services services) : _services(std::move(services)) {}

    Task<> LoadInitialAssets() override;
    Task<> LoadSessionAssets(Ref<MetaSimulation> sim) override;
    void StartBackgroundDownload() override;

    size_t CountBundles() const noexcept { return _countBundles; } // missing bundles found by LoadSessionAssets

private:
    Task<> WaitIfOnline(const Task<>& loading) const;
    Task<> LoadStableAssets(Ref<ClientConfig> config);
    Task<> LoadNewerAssets();
    Task<> LoadLiveopsAssets(Ref<MetaSimulation> sim);
    Task<DownloadError> DownloadInitialAssets(Ref<ClientConfig> config, ProgressCallback progress);
    Task<> LoadManifests(Ref<ClientConfig> config);
    Task<> LoadBundles(std::vector<Ref<BundleEntry>> bundles);
    Ref<ProgressController> Progress() const; // null offline, and once the login has completed

    const Services _services;
    size_t _countBundles = 0;
    Task<> _stableAssets;
    bool _isPreloading = false;
};

struct AssetDownloadHost {
    std::string PlayerFolder;
    std::string BuiltinFolder; // contains the bundles that ship with the game
    StreamingAssets InstalledFiles;
    Engine::Templates* Templates = nullptr; // templates from bundles are added to these
    Engine::Assets* Media = nullptr;
    Engine::AnimationFiles* Animations = nullptr;
    bool IsPlayingOnline = true;
    bool DisableAssetBundles = false;
    ExpansionFiles Expansion = {};
};
void InstallAssetDownloads(Container& services, const AssetDownloadHost& host);

} // namespace Brackwen::Client
