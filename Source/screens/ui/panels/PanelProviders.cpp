#include "screens/ui/panels/PanelProviders.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void BrackwenPanelProvider::Describe(DescriptionOf<BrackwenPanelProvider>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&BrackwenPanelProvider::_assetLoader);
}

BrackwenPanelProvider::BrackwenPanelProvider() : _panelCache(CACHE_SIZE) {
    _panelCache.EntryExpired = [](BrackwenPanel& panel) { panel.GetWorld().Destroy(panel.Owner()); };
}

void BrackwenPanelProvider::FetchPanel(const std::string& panelId, const std::function<void(BrackwenPanel&)>& fetched) {
    if (BrackwenPanel* cached = _panelCache.TryGetEntry(panelId)) {
        _panelCache.RemoveEntry(panelId);
        return fetched(*cached);
    }
    const Ref<SceneObject> model = _assetLoader->Load<SceneObject>("/UI/" + panelId);
    if (!model) {
        QzLogger::LogError("BrackwenPanelProvider", "Failed to find load prefab at path /UI/{0}", panelId);
        return;
    }
    const auto* panel = model->GetBelow<BrackwenPanel>();
    if (!panel) {
        QzLogger::LogError("BrackwenPanelProvider", "Failed to find BrackwenPanel in prefab {0}", panelId);
        return;
    }
    const Ref<SceneObject> made = panel->Owner().Instantiate(_inactiveParent.Get());
    auto& created = *made->Get<BrackwenPanel>();
    created.PanelId = panelId;
    fetched(created);
}

// Only caches deactivated panels. A panel that was hidden with an animation is about to be destroyed.
void BrackwenPanelProvider::ReleasePanel(BrackwenPanel& panel) {
    if (panel.IsDestroyed() || panel.Owner().IsActiveSelf()) return;
    panel.Owner().SetParent(_inactiveParent.Get());
    _panelCache.AddEntry(panel);
}

static constexpr std::string_view cStackedChannel = "BrackwenStackedPanelProvider";

void BrackwenStackedPanelProvider::Describe(DescriptionOf<BrackwenStackedPanelProvider>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&BrackwenStackedPanelProvider::_assetLoader);
}

void BrackwenStackedPanelProvider::FetchPanel(const std::string& panelId, Fetched fetched, bool loadPanelImmediate) {
    const std::string path = "/UI/" + panelId;
    if (IsPanelReady(panelId)) return OnLoaded(panelId, nullptr, fetched);
    if (!loadPanelImmediate) {
        _assetLoader->Load(TypeOf<SceneObject>(), path, RefTo(this),
                           [this, panelId, path, fetched](const Ref<Object>& model) {
                               if (!model)
                                   QzLogger::LogError(cStackedChannel, "Failed to load prefab at path {0}", path);
                               OnLoaded(panelId, model.As<SceneObject>(), fetched);
                           });
        return;
    }
    const Ref<SceneObject> model = _assetLoader->Load<SceneObject>(path);
    if (!model) QzLogger::LogError(cStackedChannel, "Failed to loadPanelImmediate prefab at path {0}", path);
    OnLoaded(panelId, model, fetched);
}

// `model` is only needed for the first dialog created from a template.
void BrackwenStackedPanelProvider::OnLoaded(const std::string& panelId, const Ref<SceneObject>& model,
                                            const Fetched& fetched) {
    auto pool = _pools.find(panelId);
    if (pool == _pools.end()) {
        const auto* panel = model ? model->GetBelow<BrackwenStackedPanel>() : nullptr;
        if (!panel) {
            if (model)
                QzLogger::LogError(cStackedChannel, "Failed to find BrackwenStackedPanel in prefab {0}", panelId);
            return fetched(nullptr);
        }
        pool = _pools.try_emplace(panelId, *panel, *_inactiveParent, panel->PoolSize()).first;
    }
    BrackwenStackedPanel* panel = pool->second.Fetch();
    if (panel) panel->PanelId = panelId;
    fetched(panel);
}

void BrackwenStackedPanelProvider::ReleasePanel(BrackwenStackedPanel& panel) {
    if (const auto pool = _pools.find(panel.PanelId); pool != _pools.end()) pool->second.StopTracking(panel);
    if (!panel.IsDestroyed()) panel.GetWorld().Destroy(panel.Owner());
}

} // namespace Brackwen::Client
