#pragma once
// Finds the layers of the screen by name, and puts panels on them.
//
//     layers->LocateAndRegisterUILayers(uiRoot);
//     layers->DefaultLayerId = LayerName(UILayerId::FullScreenOverlayLayer);
//     layers->SetContentLayer(*panel, "LocalPopupLayer");        // moves the panel to this layer
#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

class PanelBase;

class UILayerManager final : public Object {
public:
    static void Describe(DescriptionOf<UILayerManager>& type);

    std::string DefaultLayerId; // empty: there is no default layer
    EventList<const std::string&> LayerUnregistered;

    void RegisterLayer(UILayer& layer, bool isDefaultLayer = false); // if two layers share an id, the first one is kept
    void UnregisterLayer(const UILayer& layer);
    void UnregisterAllLayers();
    void LocateAndRegisterUILayers(const SceneObject& root);
    void SetScrimProvider(BrackwenScrimProvider* provider);

    bool HasLayer(std::string_view id) const { return GetUILayer(id); }
    UILayer* GetUILayer(std::string_view id) const; // null if the layer isn't registered

    void SetContentLayer(PanelBase& content, const std::string& layerId);
    void SetContentToDefaultLayer(PanelBase& content);

    bool LoadingScreenIsActive() const; // whether the loading screen's layer shows anything

private:
    Dictionary<std::string, Handle<UILayer>> _layers;
    Handle<BrackwenScrimProvider> _scrimProvider;
};

} // namespace Brackwen::Client
