#pragma once
// Downloads the files of content patches from the configuration service. Downloaded files are cached on the device
// across restarts.
//
//     auto downloader = New<CirraDownloader_SDK>(clock, http, *config, playerFolder);
//     downloader->OnPreDownloadConfigs(manifest);
//     const HashToConfigs configs = co_await downloader->DownloadAllJsonData(manifest.configs);
//
// The service's address is configured by "cirra.cdn", or else by "appUrl", and by "cirra.product_id".
#include "core/config/QzConfig.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"
#include "session/delivery/configuration/CirraConfigLoader.h"
#include "session/delivery/configuration/IDCCDownloader.h"

namespace Brackwen::Client {

// Requests configurations by name and hash, the two components of their versions.
class CirraConfigApiController_Zidor final : public Object, public ICirraConfigApiController {
public:
    CirraConfigApiController_Zidor(IClock& clock, Ref<Engine::IQzHttpClient> http, const Config::QzConfig& config);

    Task<JsonObject> LoadBatchConfig(CirraConfigBatchLoadInfo batch) override;
    bool IsUnreachable = false;                              // set if all attempts to load a batch went unanswered
    Task<std::string> LoadConfig(CirraManifestItem version); // throws on failure

private:
    Task<std::string> Get(std::string path);

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const std::string _productId;
};

// Caches files on the device, and combines requests for many files.
class CirraDownloader_SDK final : public Object, public IDCCDownloader {
public:
    CirraDownloader_SDK(IClock& clock, const Ref<Engine::IQzHttpClient>& http, const Config::QzConfig& config,
                        const std::string& playerFolder);

    // Returns a file's configuration id, such as "quests_ab_cd".
    static std::string Key(const std::string& fileName, const std::string& fileHash);

    void OnPreDownloadConfigs(const Manifest& manifest) override;
    void DeleteOutdatedFiles(const Manifest& manifest) override;
    Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) override; // gives up after 3 seconds
    Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) override;

private:
    Task<std::string> Load(std::string fileName, std::string fileHash);
    void ThrowIfNoAddress() const;

    IClock& _clock;
    const Ref<CirraModel> _model;
    const Ref<CirraCaches> _caches;
    const Ref<CirraConfigApiController_Zidor> _api;
    const Ref<CirraConfigLoader> _configLoader;
};

// A simple downloader that requests each file separately and caches nothing.
class CirraDownloader_NonSDK final : public Object, public IDCCDownloader {
public:
    CirraDownloader_NonSDK(IClock& clock, Ref<Engine::IQzHttpClient> http, const Config::QzConfig& config)
        : _clock(clock), _http(std::move(http)), _baseUrl(config.GetValue<std::string>("cirra.cdn")) {}

    Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) override;
    Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) override;

private:
    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const std::string _baseUrl;
};

} // namespace Brackwen::Client
