#include "screens/ui/layers/UILayerManager.h"

#include "core/logging/QzLogger.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/PanelBase.h"

namespace Brackwen::Client {

void UILayerManager::Describe(DescriptionOf<UILayerManager>& type) {
    type.Base<Object>();
    type.Constructor<>();
}

void UILayerManager::RegisterLayer(UILayer& layer, bool isDefaultLayer) {
    const std::string& id = layer.GetStringId();
    _layers.TryAdd(id, &layer);
    if (isDefaultLayer) DefaultLayerId = id;
    if (_scrimProvider) layer.SetScrimProvider(_scrimProvider.Get());
}

void UILayerManager::UnregisterLayer(const UILayer& layer) {
    const std::string id = layer.GetStringId();
    _layers.Remove(id);
    if (DefaultLayerId == id) DefaultLayerId.clear();
    LayerUnregistered.Raise(id);
}

void UILayerManager::UnregisterAllLayers() {
    const auto layers = _layers; // a copy, because handlers may look up layers and change _layers
    for (const auto& [id, layer] : layers) LayerUnregistered.Raise(id);
    _layers.Clear();
    DefaultLayerId.clear();
}

void UILayerManager::LocateAndRegisterUILayers(const SceneObject& root) {
    for (UILayer* layer : root.GetAllBelow<UILayer>()) RegisterLayer(*layer);
}

void UILayerManager::SetScrimProvider(BrackwenScrimProvider* provider) {
    _scrimProvider = provider;
    for (const auto& [id, layer] : _layers)
        if (layer) layer->SetScrimProvider(provider);
}

UILayer* UILayerManager::GetUILayer(std::string_view id) const {
    const auto* found = _layers.Find(std::string(id));
    return found ? found->Get() : nullptr;
}

bool UILayerManager::LoadingScreenIsActive() const {
    const UILayer* layer = GetUILayer(LayerName(UILayerId::LoadingScreenLayer));
    return layer && layer->ActiveContentCount > 0;
}

void UILayerManager::SetContentToDefaultLayer(PanelBase& content) {
    if (DefaultLayerId.empty())
        QzLogger::LogError("UILayerManager", "Unable to add content to the default layer. No default layer set!");
    else
        SetContentLayer(content, DefaultLayerId);
}

void UILayerManager::SetContentLayer(PanelBase& content, const std::string& layerId) {
    UILayer* layer = GetUILayer(layerId);
    if (!layer) {
        QzLogger::LogError("UILayerManager", "Unable to add content to nonexistent layer: {0}", layerId);
        return;
    }
    SceneObject& object = content.Owner();
    if (object.Parent() != &layer->Owner()) {
        object.SetParent(&layer->Owner());
        object.Place.scale = {1, 1};
    }
    content.SetContainingLayer(layer);
}

} // namespace Brackwen::Client
