#include "screens/ui/panels/BrackwenStackPanelManager.h"

#include "core/logging/QzLogger.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/panels/PanelServices.h"

namespace Brackwen::Client {

void BrackwenStackPanelManager::Describe(DescriptionOf<BrackwenStackPanelManager>& type) {
    using Self = BrackwenStackPanelManager;
    type.Base<Object>();
    type.Constructor<>();
    type.Injects(&Self::_layerManager, &Self::_dataProvidingService, &Self::_container, &Self::_assetLoader,
                 &Self::_actionRegistry)
        .InjectsIfThere(&Self::_provider, &Self::_telemetryHelper, &Self::_protoResolver, &Self::_audio);
}

void BrackwenStackPanelManager::RegisterStackedPanelProvider(Ref<BrackwenStackedPanelProvider> provider) {
    _provider = std::move(provider);
    for (const auto& [layer, queue] : _queues) queue->SetProvider(_provider);
}

int32_t BrackwenStackPanelManager::ActivatePanel(const std::string& panelId, const LayerRef& layer,
                                                 std::vector<TypeAndIntent> dataProviders,
                                                 StackInsertPosition insertionPosition,
                                                 std::function<void(BrackwenStackedPanel&)> callback,
                                                 bool loadPanelImmediate) {
    if (!_provider || !_layerManager->HasLayer(layer.name)) {
        QzLogger::LogError("StackedPanelManager",
                           "Unable to activate panel without a StackedPanelProvider or on nonexistent layer: {0}",
                           layer.name);
        return cNotOpened;
    }
    Ref<StackedPanelQueue> queue = _queues[layer.name];
    if (!queue)
        queue = _queues[layer.name] =
            New<StackedPanelQueue>(layer.name, _layerManager, _provider, _dataProvidingService, _container.Lock());
    if (_telemetryHelper) {
        const BrackwenStackedPanel* previous = queue->DisplayedPanel();
        _telemetryHelper->ActivePanelScreenTransition(previous ? previous->Owner().Name : "", panelId);
    }
    const int32_t instanceId = _nextPanelInstanceId++;
    queue->ActivatePanel({panelId, std::move(dataProviders), instanceId, std::move(callback), loadPanelImmediate},
                         insertionPosition);
    QzLogger::LogVerbose("StackedPanelManager", "Panel ({0}) opened on layer: {1}", panelId, layer.name);
    return instanceId;
}

bool BrackwenStackPanelManager::DeactivatePanel(const LayerRef& layer, int32_t instanceId, bool instant) {
    const auto* found = _queues.Find(layer.name);
    const Ref<StackedPanelQueue> queue = found ? *found : nullptr;
    return queue && queue->DeactivatePanel(instanceId, instant);
}

void BrackwenStackPanelManager::DeactivateAllPanels() {
    std::vector<Ref<StackedPanelQueue>> queues; // a copy, because closing a dialog may open another one on a new layer
    for (const auto& [layer, queue] : _queues) queues.push_back(queue);
    for (const auto& queue : queues) queue->DeactivateAllPanels();
    QzLogger::LogVerbose("BrackwenStackPanelManager", "All panels closed.");
}

void BrackwenStackPanelManager::DeactivateAllPanels(const LayerRef& layer) {
    if (const auto* queue = _queues.Find(layer.name)) Ref(*queue)->DeactivateAllPanels();
}

bool BrackwenStackPanelManager::IsPanelDisplayed(int32_t instanceId) const {
    return AnyQueue([&](const StackedPanelQueue& queue) {
        return queue.Displayed() && queue.Displayed()->InstanceId == instanceId;
    });
}

bool BrackwenStackPanelManager::IsPanelActive(int32_t instanceId) const {
    return IsPanelDisplayed(instanceId) ||
           AnyQueue([&](const StackedPanelQueue& queue) { return queue.IsHidden(instanceId); });
}

bool BrackwenStackPanelManager::IsPanelActive(const std::string& panelId) const {
    return AnyQueue([&](const StackedPanelQueue& queue) {
        return queue.DisplayedPanel() && queue.DisplayedPanel()->PanelId == panelId;
    });
}

bool BrackwenStackPanelManager::HasOpened(const std::function<bool(const Ref<IIntent>&)>& isIntent) const {
    return AnyQueue([&](const StackedPanelQueue& queue) { return queue.HasOpened(isIntent); });
}

bool BrackwenStackPanelManager::HasAnyActivePanel() const {
    return AnyQueue([](const StackedPanelQueue& queue) { return queue.Displayed().has_value(); });
}

bool BrackwenStackPanelManager::HasAnyActivePanelAtLayers(std::span<const UILayerId> layers) const {
    return std::ranges::any_of(layers, [&](UILayerId id) {
        const auto* queue = _queues.Find(LayerName(id));
        return queue && (*queue)->Displayed();
    });
}

BrackwenStackedPanel* BrackwenStackPanelManager::GetPanel(int32_t instanceId) const {
    for (const auto& [layer, queue] : _queues)
        if (queue->Displayed() && queue->Displayed()->InstanceId == instanceId) return queue->DisplayedPanel();
    return nullptr;
}

BrackwenStackedPanel* BrackwenStackPanelManager::GetPanel(const LayerRef& layer, int32_t instanceId) const {
    const auto* queue = _queues.Find(layer.name);
    const bool isShown = queue && (*queue)->Displayed() && (*queue)->Displayed()->InstanceId == instanceId;
    return isShown ? (*queue)->DisplayedPanel() : nullptr;
}

std::vector<BrackwenStackedPanel*> BrackwenStackPanelManager::DisplayedPanels() const {
    std::vector<BrackwenStackedPanel*> panels;
    for (const auto& [layer, queue] : _queues)
        if (BrackwenStackedPanel* panel = queue->DisplayedPanel()) panels.push_back(panel);
    return panels;
}

BrackwenStackedPanel* BrackwenStackPanelManager::TopLevelPanel() const {
    const auto panels = DisplayedPanels();
    return panels.empty() ? nullptr : panels.front();
}

std::vector<std::string> BrackwenStackPanelManager::LayerNames() const {
    std::vector<std::string> names;
    for (const auto& [layer, queue] : _queues) names.push_back(layer);
    return names;
}

} // namespace Brackwen::Client
