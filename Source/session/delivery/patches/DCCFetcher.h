#pragma once
// Fetches the player's content patch: the manifest that names its files, and the files that aren't here yet.
//
//     if (const std::optional<HashToConfigs> configs = co_await fetcher->StartFetching(isLogin)) {
//         …                                                        // there is another patch than the one in use
//         fetcher->GetCache().OnDataPatched(fetcher->GetCache().manifest.hash);
//     }
//
// If the server doesn't know the current patch, the last good one is used. If that can't be fetched, the game's own
// server is asked (FallbackDownloader).
#include "session/delivery/configuration/IDCCDownloader.h"
#include "session/delivery/patches/Manifests.h"
#include "session/online/RESTfulConnection.h"

namespace Brackwen::Client {

struct DCCCache {
    bool Has(std::string_view fileHash) const { return configs.Contains(fileHash); }
    void Save(const DCCConfig& config);       // ignores empty ones
    void SaveManifest(const Manifest& other); // drops files that it doesn't list
    void OnDataPatched(std::string hash) { manifestHashInUsed = std::move(hash); }

    std::string manifestHashInUsed; // the hash of the patch that the content has now
    Manifest manifest;              // lists the files below
    HashToConfigs configs;
};

class FallbackDownloader final : public Object, public IDCCDownloader {
public:
    FallbackDownloader(const Ref<Engine::IQzHttpClient>& http, const Config::QzConfig& config)
        : _secondApiConnection(New<RESTfulConnection>(http, config.GetValue<std::string>("api.url"))),
          _baseUrl(config.GetValue<std::string>("cirra.fallback_endpoint")) {}

    Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) override;
    Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) override;

private:
    const Ref<RESTfulConnection> _secondApiConnection;
    const std::string _baseUrl;
};

class DCCFetcher final : public Object {
public:
    struct Services {
        const IClock& Clock; // outlives the fetcher
        std::function<Task<Manifest>(bool isLogin)> DownloadManifest;
        Ref<IDCCDownloader> Main;
        Ref<IDCCDownloader> Fallback;
        std::string PlayerFolder;
    };
    explicit DCCFetcher(Services services) : _services(std::move(services)), _manifestCache(_services.PlayerFolder) {}

    // Returns all files of the patch, or nullopt if that patch is in use. With `forceUpdate`, cached files are
    // downloaded again, too.
    Task<std::optional<HashToConfigs>> StartFetching(bool isLogin, bool forceUpdate = false);
    // Requests each missing file separately, and caches the downloaded files. Throws if any download fails. No program
    // uses it yet: StartFetching requests them together.
    Task<> DownloadConfigsSeparately(bool forceUpdate, Manifest manifest);
    DCCCache& GetCache() noexcept { return _cache; }

    static inline bool DEBUG_IGNORE_CACHED_MANIFEST = false; // testers set it; a restart of the client keeps it

private:
    Task<std::optional<HashToConfigs>> DownloadConfigsBy(bool forceUpdate, Manifest manifest,
                                                         Ref<IDCCDownloader> downloader);
    std::optional<Manifest> GetCachedManifest() const;

    const Services _services;
    const ManifestDeviceCache _manifestCache;
    DCCCache _cache;
};

} // namespace Brackwen::Client
