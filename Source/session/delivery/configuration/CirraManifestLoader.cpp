#include "session/delivery/configuration/CirraManifestLoader.h"

#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

using enum CirraLogInfo;

Task<> CirraManifestLoader::LoadManifest(Work onRefresh) {
    std::optional<CirraManifestResponse> response = co_await _services.Manifests->RefreshManifest();
    for (int32_t last = 1, pause = 1; !response; last = std::exchange(pause, last + pause)) {
        co_await Delay(_services.Clock, TimeSpan::FromSeconds(pause));
        response = co_await _services.Manifests->RefreshManifest();
    }
    const ManifestUpdateResult result = RefreshManifest(response->Manifest);
    const auto lastPath = std::exchange(_services.Api->BasePath, response->CirraConfigUrl);
    const bool hasMoved = lastPath && lastPath != response->CirraConfigUrl;
    if (result != ManifestUpdateResult::ActiveConfigsDidChange && !hasMoved) co_return;
    if (_services.OnPostManifestRefresh) co_await _services.OnPostManifestRefresh();
    if (onRefresh) co_await onRefresh();
}

ManifestUpdateResult CirraManifestLoader::RefreshManifest(const CirraManifestAndAbTests& manifest) {
    CirraModel& model = *_services.Model;
    if (!model.HasManifest()) {
        model.SetManifest(manifest);
        return ManifestUpdateResult::FirstSet;
    }
    _services.Logger->LogInfo(CIRRA_INFO_REFRESH_MANIFEST_START, {});
    std::vector<std::pair<std::string, CirraManifestItem>> old;
    for (const std::string& id : model.GetAllConfigIds())
        if (const auto version = model.GetManifestItem(id)) old.emplace_back(id, *version);
    model.SetManifest(manifest);
    _services.Logger->LogInfo(CIRRA_INFO_MANIFEST_REFRESHED, {});
    int32_t unloaded = 0;
    for (const auto& [id, version] : old) unloaded += Unload(id, version);
    _services.Logger->LogInfo(CIRRA_INFO_REFRESH_MANIFEST_COMPLETE, {});
    if (unloaded == 0) return ManifestUpdateResult::NoChange;
    _services.Logger->LogInfo(CIRRA_INFO_CONFIGS_UNLOADED, {.configsUnloadedCount = unloaded});
    return ManifestUpdateResult::ActiveConfigsDidChange;
}

// Unloads the configuration if it is loaded and its version has changed.
bool CirraManifestLoader::Unload(const std::string& configId, const CirraManifestItem& old) {
    CirraCaches& caches = *_services.Caches;
    const auto current = _services.Model->GetManifestItem(configId);
    if (!current || current->CacheKey() == old.CacheKey() || !caches.Active.Check(configId)) return false;
    _services.Logger->LogInfo(
        CIRRA_INFO_UNLOADING_CONFIG,
        {.configId = configId, .manifestItemCacheKey1 = old.CacheKey(), .manifestItemCacheKey2 = current->CacheKey()});
    if (caches.Saved.CheckSavedCache(configId, *current)) caches.Saved.ClearSavedCache(configId);
    caches.Active.Clear(configId);
    caches.Raw.Remove(configId);
    return true;
}

CirraManifestRefreshController::CirraManifestRefreshController(Ref<CirraManifestLoader> loader,
                                                               const Ref<CirraModel>& model, IClock& clock,
                                                               TimeSpan minimumUpdateTime)
    : _loader(std::move(loader)), _clock(clock), _minimumUpdateTime(minimumUpdateTime),
      _manifestLastUpdatedTime(clock.Elapsed()) {
    model->ManifestUpdated.Add({this, &CirraManifestRefreshController::OnManifestUpdated});
}

Task<> CirraManifestRefreshController::TryManualRefresh(CirraManifestLoader::Work onRefresh) {
    const bool isUnderWay = _refresh && !_refresh.HasEnded();
    if (isUnderWay || _clock.Elapsed() - _manifestLastUpdatedTime < _minimumUpdateTime) return {};
    return _refresh = _loader->LoadManifest(std::move(onRefresh));
}

} // namespace Brackwen::Client
