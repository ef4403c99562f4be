#pragma once
// Loads the player's configurations from the fastest source that has them: memory, a developer's local file, a file
// saved in an earlier session, or the configuration service.
//
//     auto loader = New<CirraConfigLoader>(CirraConfigLoader::Services{model, local, caches, api, logger});
//     loader->BatchLoadConfigs({"shop", "quests"});                                 // fetches missing configurations
//     if (const Ref<ShopConfig> shop = co_await loader->GetCirraConfig<ShopConfig>("shop")) …
//
// BatchLoadConfigs waits until the model has a manifest and the service has a URL. Load does the same, unless the
// configuration is in memory or in a local file. A fetched configuration is discarded if its version in the manifest
// has changed in the meantime.
//
// Configuration loaders must only be used on the main thread.
#include "runtime/tasks/Task.h"
#include "session/delivery/configuration/CirraCaches.h"
#include "session/delivery/configuration/CirraLogger.h"

namespace Brackwen::Client {

struct CirraConfigInfo {
    std::string ConfigId;
    CirraManifestItem ManifestItem;
};
using CirraConfigBatchLoadInfo = std::vector<CirraConfigInfo>;

// Returns the request body for a service that finds configurations by id and version, such as {"shop": ["12", "3"]}.
// Without `v2Enabled`, the components are numbers, as required by older services.
JsonObject BatchRequestBody(const CirraConfigBatchLoadInfo& batch, bool v2Enabled);

// The connection to the configuration service.
class ICirraConfigApiController {
public:
    virtual ~ICirraConfigApiController() = default;
    // Returns the configurations by id, or an empty object if the request has failed.
    virtual Task<JsonObject> LoadBatchConfig(CirraConfigBatchLoadInfo batch) = 0;

    std::optional<std::string> BasePath;
};

class ICirraConfigLoader {
public:
    virtual ~ICirraConfigLoader() = default;

    // Completes when each configuration has either been loaded or failed to load.
    virtual Task<> BatchLoadConfigs(std::vector<std::string> configIds, bool isRequired = true) = 0;
    // Returns null if the configuration doesn't exist or can't be fetched. Throws if a local file can't be read.
    virtual Task<Ref<CirraConfig>> Load(const Type& kind, std::string configId, bool isRequired,
                                        PatternWildcardReplacer replacer) = 0;
    // Returns the version that was saved last, or null if there is none.
    virtual Ref<CirraConfig> LoadSaved(const Type& kind, const std::string& configId,
                                       const PatternWildcardReplacer& replacer) = 0;

    template<class T>
    Task<Ref<T>> GetCirraConfig(std::string configId, bool isRequired = true, PatternWildcardReplacer replacer = {}) {
        const Ref<CirraConfig> config =
            co_await Load(TypeOf<T>(), std::move(configId), isRequired, std::move(replacer));
        co_return config.template As<T>();
    }
    template<class T>
    Ref<T> TryGetDeviceCacheConfig(const std::string& configId, const PatternWildcardReplacer& replacer = {}) {
        return LoadSaved(TypeOf<T>(), configId, replacer).template As<T>();
    }
};

class CirraConfigLoader final : public Object, public ICirraConfigLoader {
public:
    static constexpr size_t CirraBatchLoadMaximum = 10; // configurations per request
    static constexpr int32_t cMaxAttempts = 5;

    struct Services {
        Ref<CirraModel> Model;
        Ref<ICirraLocal> Local;
        Ref<CirraCaches> Caches;
        Ref<ICirraConfigApiController> Api;
        Ref<ICirraLogger> Logger;
    };
    explicit CirraConfigLoader(Services services) : _services(std::move(services)) {}

    // If cheats and missing-config warnings are both enabled, a missing optional configuration is logged as a warning
    // instead of an error.
    void Init(bool cheatEnabled) { _cheatEnabled = cheatEnabled; }
    void SetMissingConfigWarningsLogsEnabled(bool isEnabled) { _missingConfigWarningsLogs = isEnabled; }

    Task<> BatchLoadConfigs(std::vector<std::string> configIds, bool isRequired = true) override;
    Task<Ref<CirraConfig>> Load(const Type& kind, std::string configId, bool isRequired,
                                PatternWildcardReplacer replacer) override;
    Ref<CirraConfig> LoadSaved(const Type& kind, const std::string& configId,
                               const PatternWildcardReplacer& replacer) override;

private:
    using Error = CirraLogErrorCode;
    using Info = CirraLogInfo;

    Task<> WhenReady() const;
    bool MustBeLoaded(const std::string& configId, bool isRequired) const;
    Task<> LoadBatch(CirraConfigBatchLoadInfo batch);
    void CacheFetchedConfig(const CirraConfigBatchLoadInfo& batch, const std::string& configId,
                            const std::string& json);
    Ref<CirraConfig> LoadLocal(const Type& kind, const std::string& configId, const PatternWildcardReplacer& replacer);
    Ref<CirraConfig> FindInCaches(const Type& kind, const std::string& configId,
                                  const PatternWildcardReplacer& replacer);
    void LogMissing(const std::string& configId, bool isRequired) const;

    const Services _services;
    bool _cheatEnabled = false, _missingConfigWarningsLogs = false;
    Dictionary<std::string, Task<>> _batches; // the latest batch for each configuration id
};

// For developers: loads every configuration from a local file next to the game.
class LocalOnlyCirraConfigLoader final : public Object, public ICirraConfigLoader {
public:
    explicit LocalOnlyCirraConfigLoader(Ref<ICirraLocal> local) : _local(std::move(local)) {}

    Task<> BatchLoadConfigs(std::vector<std::string>, bool) override;
    Task<Ref<CirraConfig>> Load(const Type& kind, std::string configId, bool isRequired,
                                PatternWildcardReplacer replacer) override;
    Ref<CirraConfig> LoadSaved(const Type& kind, const std::string& configId,
                               const PatternWildcardReplacer& replacer) override;

private:
    const Ref<ICirraLocal> _local;
};

} // namespace Brackwen::Client
