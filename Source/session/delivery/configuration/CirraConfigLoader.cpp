#include "session/delivery/configuration/CirraConfigLoader.h"

#include "core/logging/QzLogger.h"
#include "runtime/tasks/Combine.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Client {

JsonObject BatchRequestBody(const CirraConfigBatchLoadInfo& batch, bool v2Enabled) {
    JsonObject body;
    for (const CirraConfigInfo& config : batch) {
        JsonArray version;
        for (const std::string& component : config.ManifestItem.CacheKeyComponents())
            version.Add(v2Enabled ? JsonValue(component) : JsonValue(Parse<int32_t>(component)));
        body.Set(config.ConfigId, version);
    }
    return body;
}

Task<> CirraConfigLoader::WhenReady() const {
    while (!_services.Model->HasManifest() || !_services.Api->BasePath) co_await Yield();
}

void CirraConfigLoader::LogMissing(const std::string& configId, bool isRequired) const {
    const bool isOnlyWarning = _cheatEnabled && _missingConfigWarningsLogs && !isRequired;
    _services.Logger->LogError(Error::CIRRA_ERROR_NON_EXISTENT_CONFIG,
                               {.configId = configId, .logAsWarning = isOnlyWarning});
}

Task<Ref<CirraConfig>> CirraConfigLoader::Load(const Type& kind, std::string configId, bool isRequired,
                                               PatternWildcardReplacer replacer) {
    if (configId.empty()) {
        _services.Logger->LogError(Error::CIRRA_ERROR_NULL_CONFIG_ID, {});
        co_return nullptr;
    }
    if (_services.Caches->Active.Check(configId)) co_return _services.Caches->Active.GetConfig(kind, configId);
    if (_services.Local->IsLocalConfig(kind, configId)) co_return LoadLocal(kind, configId, replacer);
    co_await WhenReady();
    for (int32_t attempts = 0;; ++attempts) {
        if (!_services.Model->GetManifestItem(configId)) {
            LogMissing(configId, isRequired);
            co_return nullptr;
        }
        if (const auto config = FindInCaches(kind, configId, replacer)) co_return config;
        if (attempts == cMaxAttempts) break;
        co_await BatchLoadConfigs({configId}, isRequired);
    }
    _services.Logger->LogError(Error::CIRRA_ERROR_FAILED_CONFIG_LOAD, {.configId = configId});
    co_return nullptr;
}

Ref<CirraConfig> CirraConfigLoader::LoadLocal(const Type& kind, const std::string& configId,
                                              const PatternWildcardReplacer& replacer) {
    _services.Logger->LogInfo(Info::CIRRA_INFO_LOAD_LOCAL_CONFIG, {.configId = configId});
    const std::string text = _services.Local->LoadConfig(kind, configId);
    try {
        const auto config = ParseRawConfig(kind, configId, text, true, replacer);
        _services.Caches->Active.AddConfig(configId, config);
        return config;
    } catch (const Exception&) {
        _services.Logger->LogError(IsBlank(text) ? Error::CIRRA_ERROR_EMPTY_RESPONSE
                                                 : Error::CIRRA_ERROR_CONFIG_PARSE_FAILURE,
                                   {.configId = configId, .rawConfig = text});
        _services.Logger->LogError(Error::CIRRA_ERROR_LOCAL_CONFIG, {.configId = configId});
        throw;
    }
}

// Removes a cached text from all caches if it can't be parsed, so that it is fetched again.
Ref<CirraConfig> CirraConfigLoader::FindInCaches(const Type& kind, const std::string& configId,
                                                 const PatternWildcardReplacer& replacer) {
    CirraCaches& caches = *_services.Caches;
    if (caches.Active.Check(configId)) return caches.Active.GetConfig(kind, configId);
    const auto version = _services.Model->GetManifestItem(configId);
    if (!version) return nullptr;
    std::optional<std::string> text;
    try {
        text = caches.Saved.GetConfigFromSavedCache(configId, *version);
        if (!text) text = caches.Raw.Get(configId, *version);
        if (!text) return nullptr;
        const Ref<CirraConfig> config = ParseRawConfig(kind, configId, *text, false, replacer);
        caches.Active.AddConfig(configId, config);
        return config;
    } catch (const Exception&) {
        _services.Logger->LogError(Error::CIRRA_ERROR_CONFIG_PARSE_FAILURE,
                                   {.configId = configId,
                                    .manifestItemCacheKey1 = version->CacheKey(),
                                    .rawConfig = text.value_or(""),
                                    .isEmpty = IsBlank(text.value_or(""))});
        caches.RemoveConfig(configId);
        return nullptr;
    }
}

Ref<CirraConfig> CirraConfigLoader::LoadSaved(const Type& kind, const std::string& configId,
                                              const PatternWildcardReplacer& replacer) {
    std::optional<std::string> text;
    try {
        text = _services.Caches->Saved.TryGetConfigWithPrefix(configId);
        return text ? ParseRawConfig(kind, configId, *text, false, replacer) : nullptr;
    } catch (const Exception&) {
        _services.Logger->LogError(Error::CIRRA_ERROR_CONFIG_PARSE_FAILURE,
                                   {.configId = configId, .rawConfig = text.value_or("")});
        _services.Caches->Saved.ClearSavedCache(configId);
        return nullptr;
    }
}

bool CirraConfigLoader::MustBeLoaded(const std::string& configId, bool isRequired) const {
    const CirraCaches& caches = *_services.Caches;
    if (caches.Active.Check(configId) || _services.Local->IsLocalConfig(TypeOf<CirraConfig>(), configId)) return false;
    const auto version = _services.Model->GetManifestItem(configId);
    if (!version) LogMissing(configId, isRequired);
    return version && !caches.Saved.CheckSavedCache(configId, *version);
}

Task<> CirraConfigLoader::BatchLoadConfigs(std::vector<std::string> configIds, bool isRequired) {
    co_await WhenReady();
    HashSet<std::string> missing;
    std::vector<Task<>> batches;
    for (const std::string& id : configIds) {
        if (!MustBeLoaded(id, isRequired)) continue;
        const Task<>* running = _batches.Find(id);
        if (running && !running->HasEnded())
            batches.push_back(*running);
        else
            missing.Add(id);
    }
    CirraConfigBatchLoadInfo batch;
    const auto send = [&] {
        batches.push_back(LoadBatch(batch));
        for (const CirraConfigInfo& config : batch) _batches[config.ConfigId] = batches.back();
        batch.clear();
    };
    for (const std::string& id : missing) {
        if (batch.size() == CirraBatchLoadMaximum) send();
        batch.push_back({id, *_services.Model->GetManifestItem(id)});
    }
    if (!batch.empty()) send();
    co_await WhenAll(std::move(batches));
}

Task<> CirraConfigLoader::LoadBatch(CirraConfigBatchLoadInfo batch) {
    _services.Logger->LogInfo(Info::CIRRA_INFO_LOAD_INFO_BATCH, {});
    for (const CirraConfigInfo& config : batch)
        _services.Logger->LogInfo(
            Info::CIRRA_INFO_LOAD_INFO_BATCH_CONFIG,
            {.configId = config.ConfigId, .manifestItemCacheKey1 = config.ManifestItem.CacheKey()});
    const JsonObject reply = co_await _services.Api->LoadBatchConfig(batch);
    for (const auto& [id, config] : reply) CacheFetchedConfig(batch, id, config.ToJson());
}

void CirraConfigLoader::CacheFetchedConfig(const CirraConfigBatchLoadInfo& batch, const std::string& configId,
                                           const std::string& json) {
    _services.Logger->LogInfo(Info::CIRRA_INFO_CONFIG_LOADED, {.configId = configId, .rawConfig = json});
    const auto refuse = [&](Error reason) { _services.Logger->LogError(reason, {.configId = configId}); };
    const auto requested = std::ranges::find(batch, configId, &CirraConfigInfo::ConfigId);
    if (requested == batch.end()) return refuse(Error::CIRRA_ERROR_CONFIG_BATCH_LOAD);
    const auto current = _services.Model->GetManifestItem(configId);
    if (!current) return refuse(Error::CIRRA_ERROR_CONFIG_NOT_FOUND);
    if (current->CacheKey() != requested->ManifestItem.CacheKey())
        return refuse(Error::CIRRA_ERROR_CONFIG_DISCARD_MISMATCH);

    CirraCaches& caches = *_services.Caches;
    caches.Raw.Add(configId, *current, json);
    caches.Saved.ClearSavedCache(configId);
    try {
        caches.Saved.WriteConfigToSavedCache(configId, *current, json);
    } catch (const IOException& e) {
        QzLogger::LogWarning("DCC", "{0}", e.Message()); // the configuration is still cached in memory
    }
}

Task<> LocalOnlyCirraConfigLoader::BatchLoadConfigs(std::vector<std::string>, bool) { return CompletedTask(); }

Task<Ref<CirraConfig>> LocalOnlyCirraConfigLoader::Load(const Type& kind, std::string configId, bool,
                                                        PatternWildcardReplacer replacer) {
    co_return LoadSaved(kind, configId, replacer);
}

Ref<CirraConfig> LocalOnlyCirraConfigLoader::LoadSaved(const Type& kind, const std::string& configId,
                                                       const PatternWildcardReplacer& replacer) {
    return ParseRawConfig(kind, configId, _local->LoadConfig(kind, configId), true, replacer);
}

} // namespace Brackwen::Client
