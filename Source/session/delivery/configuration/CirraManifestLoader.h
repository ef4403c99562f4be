#pragma once
// Fetches the manifest from the service, for programs that aren't told of it in another way, and lets go of what is out
// of date then.
//
//     co_await manifests->LoadManifest();                                // as often as it takes
//     auto refresh = New<CirraManifestRefreshController>(manifests, model, clock, TimeSpan::FromMinutes(5));
//     if (Task<> refreshed = refresh->TryManualRefresh()) co_await refreshed;      // none: it is too early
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
    virtual Task<std::optional<CirraManifestResponse>> RefreshManifest() = 0; // nothing if it can't be had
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

    // The work follows if there was another manifest before, and something that is in use has changed.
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

    // None while one is under way, and for some time after each change of the manifest.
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
