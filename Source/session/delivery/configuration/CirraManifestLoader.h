#pragma once
// Fetches the manifest from the service, for programs that don't get it in another way, and then unloads outdated
// configurations.
//
//     co_await manifests->LoadManifest();                                // tries until it succeeds
//     auto refresh = New<CirraManifestRefreshController>(manifests, model, clock, TimeSpan::FromMinutes(5));
//     if (Task<> refreshed = refresh->TryManualRefresh()) co_await refreshed;      // null: it is too early
//
// No program uses this header yet.
#include "runtime/time/Clock.h"
#include "session/delivery/configuration/CirraConfigLoader.h"

namespace Brackwen::Client {

struct CirraManifestResponse {
    std::string CirraConfigUrl; // where the configurations are
    CirraManifestAndAbTests Manifest;
};

class ICirraManifestApiController {
public:
    virtual ~ICirraManifestApiController() = default;
    virtual Task<std::optional<CirraManifestResponse>> RefreshManifest() = 0; // empty if it isn't available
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
        Work OnPostManifestRefresh = nullptr; // after each change
    };
    explicit CirraManifestLoader(Services services) : _services(std::move(services)) {}

    // Calls `onRefresh` afterwards if a configuration in use has changed, or the service's address has.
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

    // Returns null while a refresh is under way, and for some time after each change of the manifest.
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
