#pragma once
// Finds the layers of the screen by name, and puts panels on them.
//
//     layers->LocateAndRegisterUILayers(uiRoot);
//     layers->DefaultLayerId = LayerName(UILayerId::FullScreenOverlayLayer);
//     layers->SetContentLayer(*panel, "LocalPopupLayer");        // active there, even if its old parent wasn't
#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

class PanelBase;

class UILayerManager final : public Object {
public:
    static void Describe(DescriptionOf<UILayerManager>& type);

    std::string DefaultLayerId; // none if empty
    EventList<const std::string&> LayerUnregistered;

    void RegisterLayer(UILayer& layer, bool isDefaultLayer = false); // if two have the same id, the first counts
    void UnregisterLayer(const UILayer& layer);
    void UnregisterAllLayers();
    void LocateAndRegisterUILayers(const SceneObject& root);
    void SetScrimProvider(BrackwenScrimProvider* provider);

    bool HasLayer(std::string_view id) const { return GetUILayer(id); }
    UILayer* GetUILayer(std::string_view id) const; // null if there is none

    void SetContentLayer(PanelBase& content, const std::string& layerId);
    void SetContentToDefaultLayer(PanelBase& content);

    bool LoadingScreenIsActive() const; // whether the loading screen's layer shows anything

private:
    Dictionary<std::string, Handle<UILayer>> _layers;
    Handle<BrackwenScrimProvider> _scrimProvider;
};

} // namespace Brackwen::Client
