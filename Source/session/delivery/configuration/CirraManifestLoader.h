#pragma once
// Fetches the manifest from the configuration service, and then unloads outdated configurations. Only needed by
// programs that don't get the manifest in another way.
//
//     co_await manifests->LoadManifest();                                // retries until it succeeds
//     auto refresh = New<CirraManifestRefreshController>(manifests, model, clock, TimeSpan::FromMinutes(5));
//     if (Task<> refreshed = refresh->TryManualRefresh()) co_await refreshed;      // null if it is too early
//
// No program uses this header yet.
#include "runtime/time/Clock.h"
#include "session/delivery/configuration/CirraConfigLoader.h"

namespace Brackwen::Client {

struct CirraManifestResponse {
    std::string CirraConfigUrl; // base URL of the configurations
    CirraManifestAndAbTests Manifest;
};

class ICirraManifestApiController {
public:
    virtual ~ICirraManifestApiController() = default;
    virtual Task<std::optional<CirraManifestResponse>> RefreshManifest() = 0; // nullopt if unavailable
};

enum class ManifestUpdateResult : int32_t { ActiveConfigsDidChange, NoChange, FirstSet };

class CirraManifestLoader final : public Object {
public:
    using Work = std::function<Task<>()>;
    struct Services {
        IClock& Clock;
        Ref<CirraModel> Model;
        Ref<CirraCaches> Caches;
        Ref<ICirraManifestApiController> Manifests;
        Ref<ICirraConfigApiController> Api;
        Ref<ICirraLogger> Logger;
        Work OnPostManifestRefresh = nullptr; // called after each change
    };
    explicit CirraManifestLoader(Services services) : _services(std::move(services)) {}

    // Calls `onRefresh` afterwards if a loaded configuration or the service's URL has changed.
    Task<> LoadManifest(Work onRefresh = nullptr);
    ManifestUpdateResult RefreshManifest(const CirraManifestAndAbTests& manifest);

private:
    bool Unload(const std::string& configId, const CirraManifestItem& old);

    const Services _services;
};

class CirraManifestRefreshController final : public Object {
public:
    CirraManifestRefreshController(Ref<CirraManifestLoader> loader, const Ref<CirraModel>& model, IClock& clock,
                                   TimeSpan minimumUpdateTime);

    // Returns null if a refresh is in progress, or if the manifest was updated less than `minimumUpdateTime` ago.
    Task<> TryManualRefresh(CirraManifestLoader::Work onRefresh = nullptr);

private:
    void OnManifestUpdated() { _manifestLastUpdatedTime = _clock.Elapsed(); }

    const Ref<CirraManifestLoader> _loader;
    IClock& _clock;
    const TimeSpan _minimumUpdateTime;
    TimeSpan _manifestLastUpdatedTime;
    Task<> _refresh;
};

} // namespace Brackwen::Client
