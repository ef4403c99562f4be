#include "session/delivery/configuration/CirraDownloader.h"

#include "content/patches/Logger.h"
#include "runtime/text/Format.h"
#include "screens/frame/TaskExtensions.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

namespace Logger = DCC::Shared::Logger;

CirraConfigApiController_Zidor::CirraConfigApiController_Zidor(IClock& clock, Ref<Engine::IQzHttpClient> http,
                                                               const Config::QzConfig& config)
    : _clock(clock), _http(std::move(http)), _productId(config.GetValue<std::string>("cirra.product_id")) {
    for (const char* address : {"appUrl", "cirra.cdn"})
        if (std::string url = config.GetValue<std::string>(address); !url.empty()) BasePath = std::move(url);
}

Task<std::string> CirraConfigApiController_Zidor::Get(std::string path) {
    const std::string url = *BasePath + "/v3/configs/public/" + _productId + "/" + path;
    const auto reply = co_await StartRequestWithRetryAsync(_clock, _http, {.Url = url});
    co_return reply.Content;
}

Task<std::string> CirraConfigApiController_Zidor::LoadConfig(CirraManifestItem version) {
    return Get(version.ConfigJsonHash());
}

Task<JsonObject> CirraConfigApiController_Zidor::LoadBatchConfig(CirraConfigBatchLoadInfo batch) {
    JsonObject hashes, configs;
    for (const CirraConfigInfo& config : batch)
        hashes.Set(config.ManifestItem.ApplicationInAppId(), config.ManifestItem.ConfigJsonHash());
    try {
        const JsonValue reply =
            JsonValue::Parse(co_await Get("batch?p=" + Engine::EscapeUrlPart(JsonValue(hashes).ToJson())));
        for (const CirraConfigInfo& config : batch)
            if (const JsonValue* found = reply.As<JsonObject>().Find(config.ManifestItem.ApplicationInAppId()))
                configs.Set(config.ConfigId, *found);
    } catch (const Exception& e) {
        IsUnreachable |= IsWithoutAnswer(std::current_exception());
        Logger::LogError(e.Message());
    }
    co_return configs;
}

// Returns the file contained in a response such as {"Data": "{…}"}. The file may be empty. Returns nullopt if the
// response contains no file.
static std::optional<std::string> Deserialize(const std::string& rawConfig) {
    const JsonValue json = JsonValue::Parse(rawConfig);
    std::optional<std::string> file;
    for (const char* key : {"Data", "data"})
        if (const auto* text = json[key].TryAs<std::string>(); text && (!file || file->empty())) file = *text;
    return file;
}

CirraDownloader_SDK::CirraDownloader_SDK(IClock& clock, const Ref<Engine::IQzHttpClient>& http,
                                         const Config::QzConfig& config, const std::string& playerFolder)
    : _clock(clock), _model(New<CirraModel>(New<CirraLocal>())), _caches(New<CirraCaches>(playerFolder)),
      _api(New<CirraConfigApiController_Zidor>(clock, http, config)),
      _configLoader(New<CirraConfigLoader>(CirraConfigLoader::Services{.Model = _model,
                                                                       .Local = New<CirraLocal>(),
                                                                       .Caches = _caches,
                                                                       .Api = _api,
                                                                       .Logger = New<CirraLogger_Zidor>()})) {}

std::string CirraDownloader_SDK::Key(const std::string& fileName, const std::string& fileHash) {
    return Replace(fileName + "/" + fileHash, "/", "_");
}

void CirraDownloader_SDK::OnPreDownloadConfigs(const Manifest& manifest) {
    CirraManifestAndAbTests versions;
    for (const auto& [name, hash] : manifest.configs) versions.CirraManifest[Key(name, hash)] = {name, hash};
    _model->SetManifest(versions);
}

void CirraDownloader_SDK::DeleteOutdatedFiles(const Manifest& manifest) {
    Dictionary<std::string, CirraManifestItem> kept;
    for (const auto& [name, hash] : manifest.configs) kept.Add(Key(name, hash), CirraManifestItem({name, hash}));
    _caches->Saved.ClearAllExcept(kept);
}

// Without a URL, the loader would wait forever.
void CirraDownloader_SDK::ThrowIfNoAddress() const {
    if (!_api->BasePath) throw InvalidOperationException("The configuration lacks \"cirra.cdn\".");
}

// A response without a file is cached like any other, so it has to be removed before the next attempt.
Task<std::string> CirraDownloader_SDK::Load(std::string fileName, std::string fileHash) {
    const std::string key = Key(fileName, fileHash);
    for (int32_t attempts = 0; attempts < 2; ++attempts) {
        const Ref<CirraRawConfig> config = co_await _configLoader->GetCirraConfig<CirraRawConfig>(key);
        if (!config) break;
        if (const std::optional<std::string> file = Deserialize(config->RawData)) co_return *file;
        _caches->RemoveConfig(key);
    }
    throw FetchConfigException("Failed to get configs from CIRRA");
}

// Returns an empty string if loading fails. The failure is logged, even if it happens after the timeout.
static Task<std::string> EmptyIfItFails(Task<std::string> loading) {
    try {
        co_return co_await loading;
    } catch (const Exception& e) {
        Logger::LogError(e.Message());
    }
    co_return "";
}

Task<std::string> CirraDownloader_SDK::DownloadJsonData(std::string fileName, std::string fileHash) {
    ThrowIfNoAddress();
    const Task<std::string> content = EmptyIfItFails(Load(std::move(fileName), std::move(fileHash)));
    co_await DeferredClient::WithTimeout(_clock, content, TimeSpan::FromSeconds(3), [] {});
    co_return content.HasSucceeded() ? content.Result() : "";
}

Task<HashToConfigs> CirraDownloader_SDK::DownloadAllJsonData(Manifest::Texts namesToHashes) {
    ThrowIfNoAddress();
    std::vector<std::string> keys;
    for (const auto& [name, hash] : namesToHashes) keys.push_back(Key(name, hash));
    _api->IsUnreachable = false;
    co_await _configLoader->BatchLoadConfigs(std::move(keys));
    // Don't request the files separately now, because each request would take just as long to fail.
    if (_api->IsUnreachable) throw FetchConfigException("The configuration service doesn't answer.");
    std::vector<Task<std::string>> contents; // Load() requests files that are missing from the batch
    for (const auto& [name, hash] : namesToHashes) contents.push_back(Load(name, hash));
    co_await WhenAll({contents.begin(), contents.end()});
    HashToConfigs configs; // excludes empty files, because they change nothing
    auto content = contents.begin();
    for (const auto& [name, hash] : namesToHashes)
        if (const std::string& file = content++->Result(); !file.empty()) configs[hash] = {name, hash, file};
    co_return configs;
}

Task<std::string> CirraDownloader_NonSDK::DownloadJsonData(std::string fileName, std::string fileHash) {
    try {
        const auto reply =
            co_await StartRequestWithRetryAsync(_clock, _http, {.Url = _baseUrl + "/v3/configs/" + fileHash});
        const JsonValue json = JsonValue::Parse(reply.Content);
        const auto* content = json["Data"].TryAs<std::string>();
        if (!content || content->empty()) {
            Logger::LogError("Download fail or invalid/ empty content " + fileName);
            co_return "";
        }
        Logger::Log(Format("Downloaded {0} ({1}).\nContent: {2}", fileName, fileHash, *content));
        co_return *content;
    } catch (const Exception& e) {
        Logger::LogError("DccFetcher Exception: " + e.Message());
        throw;
    }
}

Task<HashToConfigs> CirraDownloader_NonSDK::DownloadAllJsonData(Manifest::Texts) {
    throw NotSupportedException("DownloadAllJsonData");
}

} // namespace Brackwen::Client
