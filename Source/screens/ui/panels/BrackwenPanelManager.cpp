#include "screens/ui/panels/BrackwenPanelManager.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/layers/UILayerManager.h"

namespace Brackwen::Client {

void BrackwenPanelManager::Describe(DescriptionOf<BrackwenPanelManager>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&BrackwenPanelManager::_layerManager, &BrackwenPanelManager::_panelProvider,
                 &BrackwenPanelManager::_sceneProvider);
}

BrackwenPanel* BrackwenPanelManager::GetPanel(const std::string& panelId) const {
    const auto* panel = _activePanels.Find(panelId);
    return panel ? panel->Get() : nullptr;
}

std::vector<std::string> BrackwenPanelManager::ActivePanelKeys() const {
    std::vector<std::string> keys;
    for (const auto& [id, panel] : _activePanels)
        if (panel) keys.push_back(id);
    return keys;
}

void BrackwenPanelManager::SetPanelLayer(BrackwenPanel& panel, const std::string& requestedLayer) {
    _layerManager->SetContentLayer(panel, requestedLayer.empty() ? LayerName(panel.Layer) : requestedLayer);
}

void BrackwenPanelManager::ActivatePanel(const PanelPlacement& placement, const PanelInitializer& initializer) {
    if (!_panelProvider) return;
    if (BrackwenPanel* active = GetPanel(placement.PanelId)) return SetPanelLayer(*active, placement.LayerId);
    _panelProvider->FetchPanel(placement.PanelId, [&](BrackwenPanel& panel) {
        _activePanels[placement.PanelId] = &panel;
        SetPanelLayer(panel, placement.LayerId);
        if (initializer) initializer(panel);
        panel.Show();
    });
}

void BrackwenPanelManager::DeactivatePanel(const std::string& panelId, bool immediate) {
    BrackwenPanel* panel = GetPanel(panelId);
    _activePanels.Remove(panelId);
    if (panel) HideAndRelease(*panel, immediate);
}

void BrackwenPanelManager::HideAndRelease(BrackwenPanel& panel, bool immediate) {
    const bool isHidden = panel.State() == TransitionState::lifecycle_hidden && !panel.IsRevealWaiting();
    if (immediate || isHidden) { // there is no animation to wait for
        panel.HideImmediate();
        panel.Hide(); // already hidden, but derived classes also clean up in Hide()
        return _panelProvider->ReleasePanel(panel);
    }
    panel.AnimateOutComplete.Add(WeakDelegate(this, &BrackwenPanelManager::HandlePanelAnimateOutComplete));
    panel.Hide();
}

void BrackwenPanelManager::HandlePanelAnimateOutComplete(PanelBase& panel) {
    panel.AnimateOutComplete.Remove(WeakDelegate(this, &BrackwenPanelManager::HandlePanelAnimateOutComplete));
    _panelProvider->ReleasePanel(static_cast<BrackwenPanel&>(panel));
}

void BrackwenPanelManager::Reset(bool immediate) {
    _panelRequests.Clear();
    _navigationHistory.clear();
    for (const auto& [id, panel] : std::exchange(_activePanels, {}))
        if (panel) HideAndRelease(*panel, immediate);
}

bool BrackwenPanelManager::AddOrReplaceRequest(Requests& requests, PanelRequest request) {
    const auto existing = std::ranges::find(requests, request.RequesterId, &PanelRequest::RequesterId);
    if (existing == requests.end()) {
        requests.push_back(std::move(request));
        return true;
    }
    if (!request.IsDesiredActive) request.Placement = existing->Placement;
    *existing = std::move(request);
    return existing + 1 == requests.end();
}

void BrackwenPanelManager::RequestPanelActivation(int32_t callerId, const PanelPlacement& placement,
                                                  const PanelInitializer& initializer) {
    const bool isFirst = !_panelRequests.Find(placement.PanelId);
    if (AddOrReplaceRequest(_panelRequests[placement.PanelId], {callerId, placement, true}))
        ActivatePanel(placement, isFirst ? initializer : nullptr);
}

void BrackwenPanelManager::RequestPanelSuspension(int32_t callerId, const std::string& panelId) {
    const bool isFirst = !_panelRequests.Find(panelId);
    if (AddOrReplaceRequest(_panelRequests[panelId], {callerId, {panelId}, false}) && !isFirst)
        DeactivatePanel(panelId);
}

void BrackwenPanelManager::UnregisterPanelRequest(int32_t callerId, const std::string& panelId) {
    Requests* requests = _panelRequests.Find(panelId);
    if (!requests) return;
    const auto existing = std::ranges::find(*requests, callerId, &PanelRequest::RequesterId);
    if (existing == requests->end()) {
        QzLogger::LogWarning("PanelManager",
                             "UnregisterPanelRequest() for panelId <b>{0}</b> called without an active request from "
                             "this caller.",
                             panelId);
        return;
    }
    const bool wasLast = existing + 1 == requests->end();
    requests->erase(existing);
    if (!wasLast) return;
    if (!requests->empty() && requests->back().IsDesiredActive)
        ActivatePanel(PanelPlacement(requests->back().Placement));
    else
        DeactivatePanel(panelId);
}

void BrackwenPanelManager::RequestSceneActivation(int32_t callerId, const std::string& sceneId,
                                                  const SceneInitializer& initializer) {
    std::vector<int32_t>& callers = _sceneRequests[sceneId];
    const auto existing = std::ranges::find(callers, callerId);
    if (existing != callers.end() && existing + 1 != callers.end()) return;
    if (existing == callers.end()) callers.push_back(callerId);
    DeferredClient::ForgetTask(ActivateScene(sceneId, initializer));
}

void BrackwenPanelManager::UnregisterSceneRequest(int32_t callerId, const std::string& sceneId) {
    std::vector<int32_t>* callers = _sceneRequests.Find(sceneId);
    if (!callers) {
        QzLogger::LogWarning("PanelManager",
                             "UnregisterSceneRequest() called without an active request from this caller.");
        return;
    }
    if (std::erase(*callers, callerId) == 0) return;
    const auto* active = _activeScenes.Find(sceneId);
    const Ref<SceneBase> scene = active ? *active : nullptr;
    _activeScenes.Remove(sceneId);
    if (scene) _sceneProvider->ReleaseScene(scene);
}

Task<> BrackwenPanelManager::ActivateScene(std::string sceneId, SceneInitializer initializer) {
    if (!_sceneProvider) co_return;
    const auto* active = _activeScenes.Find(sceneId);
    Ref<SceneBase> scene = active ? *active : nullptr; // all callers share the same scene
    if (!scene) {
        scene = co_await _sceneProvider->FetchSceneAsync(sceneId);
        const auto* callers = _sceneRequests.Find(sceneId);
        if (!callers || callers->empty()) { // no caller needs the scene any more
            _sceneProvider->ReleaseScene(scene);
            co_return;
        }
        _activeScenes[sceneId] = scene;
    }
    if (initializer) initializer(scene);
}

std::string BrackwenPanelManager::PopLastNavHistoryId() {
    if (_navigationHistory.empty()) return "enter_metagame";
    std::string last = std::move(_navigationHistory.back());
    _navigationHistory.pop_back();
    return last;
}

} // namespace Brackwen::Client
