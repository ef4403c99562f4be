#pragma once
// The assets that the player needs by now: at login those of the game, and then those of his offers. The rest follows
// while he plays. The login finds it as IAssetDownloads.
//
//     InstallAssetDownloads(services, {.PlayerFolder = folder, .BuiltinFolder = data + "/Bundles", …});
//
//     const auto downloads = services.Resolve<IAssetDownloads>();
//     co_await downloads->LoadInitialAssets();          // raises if nobody can say what there is to download
//     co_await downloads->LoadSessionAssets(sim);
//     downloads->StartBackgroundDownload();
//
// A game that has no bundles says so (AssetManager::DisableAssetBundles), and each of these ends at once.
#include "client/delivery/assets/ContentDownloadManager.h"
#include "client/delivery/assets/LoadingScreenDownload.h"
#include "client/delivery/assets/ManifestLoader.h"
#include "client/shell/boot/CrashlyticsDebugger.h"
#include "core/injection/Container.h"

namespace Brackwen::Client {

class AssetDownloads final : public Object, public IAssetDownloads {
public:
    struct Services {
        IClock& Clock;
        Ref<AssetManager> Assets;
        Ref<ContentDownloadManager> Downloads;
        Ref<ManifestLoader> Manifests;
        Ref<CrashlyticsDebugger> Trail;
        std::function<Ref<ClientConfig>()> Config;
        std::function<Ref<ProgressController>()> Progress; // may give none
    };
    explicit AssetDownloads(Services services) : _services(std::move(services)) {}

    Task<> LoadInitialAssets() override;
    Task<> LoadSessionAssets(Ref<Sim::MetaSimulation> sim) override;
    void StartBackgroundDownload() override;

    size_t CountBundles() const noexcept { return _countBundles; } // that the offers still needed, the last time

private:
    Task<DownloadError> DownloadInitialAssets(Ref<ClientConfig> config, ProgressCallback progress);
    Task<> LoadManifests(Ref<ClientConfig> config);
    Task<> LoadAll(std::vector<Ref<BundleEntry>> bundles);

    const Services _services;
    size_t _countBundles = 0;
};

struct AssetDownloadHost {
    std::string PlayerFolder;
    std::string BuiltinFolder; // bundles that come with the game
    StreamingAssets InstalledFiles;
    Engine::Templates* Templates = nullptr; // which bundles add to
    Engine::Assets* Pictures = nullptr;
    bool DisableAssetBundles = true;
    ExpansionFiles Expansion = {};
};
void InstallAssetDownloads(Container& services, const AssetDownloadHost& host);

} // namespace Brackwen::Client
