#pragma once
// Returns the player's configurations from the fastest source that has them: memory, a developer's file, what an
// earlier start has saved, or the configuration service.
//
//     auto loader = New<CirraConfigLoader>(CirraConfigLoader::Services{model, local, caches, api, logger});
//     loader->BatchLoadConfigs({"shop", "quests"});                                 // fetches what isn't here yet
//     if (const Ref<ShopConfig> shop = co_await loader->GetCirraConfig<ShopConfig>("shop")) …
//
// Nothing is fetched before the model has a manifest and the service has an address: until then, all calls wait. A
// fetched configuration is dropped if the manifest has named another version in the meantime.
//
// Everything here happens on the main thread.
#include "runtime/tasks/Task.h"
#include "session/delivery/configuration/CirraCaches.h"
#include "session/delivery/configuration/CirraLogger.h"

namespace Brackwen::Client {

struct CirraConfigInfo {
    std::string ConfigId;
    CirraManifestItem ManifestItem;
};
using CirraConfigBatchLoadInfo = std::vector<CirraConfigInfo>;

// {"shop": ["12", "3"]}: the request to a service that finds configurations by id and version. Old services, without
// `v2Enabled`, want numbers.
JsonObject BatchRequestBody(const CirraConfigBatchLoadInfo& batch, bool v2Enabled);

// The connection to the service.
class ICirraConfigApiController {
public:
    virtual ~ICirraConfigApiController() = default;
    // Each configuration by its id; an empty object if the request has failed.
    virtual Task<JsonObject> LoadBatchConfig(CirraConfigBatchLoadInfo batch) = 0;

    std::optional<std::string> BasePath;
};

class ICirraConfigLoader {
public:
    virtual ~ICirraConfigLoader() = default;

    // Completes when all of them have been loaded, or can't be.
    virtual Task<> BatchLoadConfigs(std::vector<std::string> configIds, bool isRequired = true) = 0;
    // Null if there is none.
    virtual Task<Ref<CirraConfig>> Load(const Type& kind, std::string configId, bool isRequired,
                                        PatternWildcardReplacer replacer) = 0;
    // The version that was saved last. Null if there is none.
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
    static constexpr size_t CirraBatchLoadMaximum = 10; // in one request
    static constexpr int32_t cMaxAttempts = 5;

    struct Services {
        Ref<CirraModel> Model;
        Ref<ICirraLocal> Local;
        Ref<CirraCaches> Caches;
        Ref<ICirraConfigApiController> Api;
        Ref<ICirraLogger> Logger;
    };
    explicit CirraConfigLoader(Services services) : _services(std::move(services)) {}

    // If both are enabled, a missing configuration that isn't required is only logged as a warning.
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
    void Accept(const CirraConfigBatchLoadInfo& batch, const std::string& configId, const std::string& json);
    Ref<CirraConfig> LoadLocal(const Type& kind, const std::string& configId, const PatternWildcardReplacer& replacer);
    Ref<CirraConfig> FindInCaches(const Type& kind, const std::string& configId,
                                  const PatternWildcardReplacer& replacer);
    void LogMissing(const std::string& configId, bool isRequired) const;

    const Services _services;
    bool _cheatEnabled = false, _missingConfigWarningsLogs = false;
    Dictionary<std::string, Task<>> _batches; // by configuration id: the latest batch that loads it
};

// For developers: every configuration is a file beside the game.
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
