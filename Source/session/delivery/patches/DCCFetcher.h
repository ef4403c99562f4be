#pragma once
// Fetches the player's content patch: its manifest, and those of its files that aren't cached yet.
//
//     if (const std::optional<HashToConfigs> configs = co_await fetcher->StartFetching(isLogin)) {
//         …                                                        // the patch differs from the one in use
//         fetcher->GetCache().OnDataPatched(fetcher->GetCache().manifest.hash);
//     }
//
// If the server has no up-to-date manifest, the last good one is used. If its files can't be fetched,
// FallbackDownloader requests the files from the game server.
#include "session/delivery/configuration/IDCCDownloader.h"
#include "session/delivery/patches/Manifests.h"
#include "session/online/RESTfulConnection.h"

namespace Brackwen::Client {

struct DCCCache {
    bool Has(std::string_view fileHash) const { return configs.Contains(fileHash); }
    void Save(const DCCConfig& config);       // ignores empty files
    void SaveManifest(const Manifest& other); // removes files that aren't in the manifest
    void OnDataPatched(std::string hash) { manifestHashInUsed = std::move(hash); }

    std::string manifestHashInUsed; // hash of the patch that is applied to the content
    Manifest manifest;              // lists the files in `configs`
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
        const IClock& Clock; // must outlive the fetcher
        std::function<Task<Manifest>(bool isLogin)> DownloadManifest;
        Ref<IDCCDownloader> Main;
        Ref<IDCCDownloader> Fallback;
        std::string PlayerFolder;
    };
    explicit DCCFetcher(Services services) : _services(std::move(services)), _manifestCache(_services.PlayerFolder) {}

    // Returns all files of the patch, or nullopt if the patch is already in use. If `forceUpdate` is set, always
    // downloads and returns all files.
    Task<std::optional<HashToConfigs>> StartFetching(bool isLogin, bool forceUpdate = false);
    // Requests each missing file separately, and caches the downloaded files. Throws if any download fails. No program
    // uses this function yet: StartFetching requests all files together.
    Task<> DownloadConfigsSeparately(bool forceUpdate, Manifest manifest);
    DCCCache& GetCache() noexcept { return _cache; }

    static inline bool DEBUG_IGNORE_CACHED_MANIFEST = false; // for testing; survives a restart of the client

private:
    Task<std::optional<HashToConfigs>> DownloadConfigsBy(bool forceUpdate, Manifest manifest,
                                                         Ref<IDCCDownloader> downloader);
    std::optional<Manifest> GetCachedManifest() const;

    const Services _services;
    const ManifestDeviceCache _manifestCache;
    DCCCache _cache;
};

} // namespace Brackwen::Client
