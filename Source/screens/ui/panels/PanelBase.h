#pragma once
// Base class of all panels and dialogs. A panel is on a layer, can have a scrim behind it, and can choose which
// resources the lobby's HUD shows while it is open.
//
//     {"type": "ShopPanel", "ScrimType": "DarkScrim", "CanvasGroup": ":CanvasGroup",
//      "ResourcesOnMetaHud": {"Operation": "Set", "Resources": ["resources.gold"]}}
//
// Derive from BrackwenPanel for screens, and from BrackwenStackedPanel for dialogs.
#include "engine/ui/Canvas.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

class IHUDResourceSets;

struct HUDResourcesOperation {
    static void Describe(DescriptionOf<HUDResourcesOperation>& type);
    enum class OperationType : int32_t { Retain, Clear, Set } Operation = OperationType::Retain;
    std::vector<std::string> Resources; // content paths of the resources
};
void Describe(DescriptionOf<HUDResourcesOperation::OperationType>& type);

class PanelBase : public HideableUIElement {
public:
    static void Describe(DescriptionOf<PanelBase>& type);

    std::string PanelId; // name under which the panel was requested; set by its creator
    ScrimTypeId ScrimType = ScrimTypeId::None;
    Handle<Engine::CanvasGroup> CanvasGroup;
    HUDResourcesOperation ResourcesOnMetaHud;

    EventList<PanelBase&> AnimateInComplete, AnimateOutComplete;

    virtual std::string GetStringId() const { return PanelId.empty() ? Owner().Name : PanelId; }

    void Show() override;
    void Hide() override;
    void HideImmediate(); // deactivates the panel instead of destroying it, so that it can be shown again

    // Also moves the panel's scrim and its entry in the layer's count to the new layer.
    void SetContainingLayer(UILayer* layer);
    UILayer* ContainingLayer() const { return _containingLayer.Get(); }

    void PopResourcesFromMetaHud();

protected:
    void PreAnimateIn() override;
    void PreAnimateOut() override { UnregisterForScrim(); }
    void OnShowComplete() override;
    void OnHideComplete() override;
    void ReleaseAll() override;

    Ref<UIActionRegistry> _uiActionReg;

private:
    void RegisterWithLayer();
    void UnregisterWithLayer();
    void RegisterForScrim();
    void UnregisterForScrim();
    std::optional<std::vector<int32_t>> GetResourceProtoIds() const; // nullopt: the HUD isn't changed
    void PushResourcesToMetaHud();

    Handle<UILayer> _containingLayer;
    bool _isRegisteredWithLayer = false, _hasScrim = false;
    Ref<IHUDResourceSets> _resourceSets;
    Ref<Object> _resourceSet; // currently shown on the HUD
};

// Base of the panel events. They are published on the presentation domain.
struct UIPanelEvent {
    Ref<PanelBase> Panel;
};
struct UIPanelPreShowEvent : UIPanelEvent {
    std::string ToString() const;
};
struct UIPanelShownEvent : UIPanelEvent {
    std::string ToString() const;
};
struct UIPanelHiddenEvent : UIPanelEvent { // only published for dialogs
    std::string ToString() const;
};

} // namespace Brackwen::Client
