#pragma once
// The base of every panel and dialog. It is on a layer, can have a shade behind it, and can choose what the lobby's HUD
// shows while it is open.
//
//     {"type": "ShopPanel", "ScrimType": "DarkScrim", "CanvasGroup": ":CanvasGroup",
//      "ResourcesOnMetaHud": {"Operation": "Set", "Resources": ["resources.chips"]}}
//
// Derive from BrackwenPanel (a screen that stays) or BrackwenStackedPanel (a dialog).
#include "engine/ui/Canvas.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/layers/UILayer.h"

namespace Brackwen::Client {

class IHUDResourceSets;

struct HUDResourcesOperation {
    static void Describe(DescriptionOf<HUDResourcesOperation>& type);
    enum class OperationType : int32_t { Retain, Clear, Set } Operation = OperationType::Retain;
    std::vector<std::string> Resources; // their paths in the content
};
void Describe(DescriptionOf<HUDResourcesOperation::OperationType>& type);

class PanelBase : public HideableUIElement {
public:
    static void Describe(DescriptionOf<PanelBase>& type);

    std::string PanelId; // the name by which it was requested; set by its creator
    ScrimTypeId ScrimType = ScrimTypeId::None;
    Handle<Engine::CanvasGroup> CanvasGroup;
    HUDResourcesOperation ResourcesOnMetaHud;

    EventList<PanelBase&> AnimateInComplete, AnimateOutComplete;

    virtual std::string GetStringId() const { return PanelId.empty() ? Owner().Name : PanelId; }

    void Show() override;
    void Hide() override;
    void HideImmediate(); // deactivates it, so that it can be shown again

    // Its shade, and its place in the layer's count, move to the new layer.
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
    std::optional<std::vector<int32_t>> GetResourceProtoIds() const; // none: the HUD stays as it is
    void PushResourcesToMetaHud();

    Handle<UILayer> _containingLayer;
    bool _isRegisteredWithLayer = false, _hasScrim = false;
    Ref<IHUDResourceSets> _resourceSets;
    Ref<Object> _resourceSet; // on the HUD now
};

// Published on the presentation domain.
struct UIPanelEvent {
    Ref<PanelBase> Panel;
};
struct UIPanelPreShowEvent : UIPanelEvent {
    std::string ToString() const;
};
struct UIPanelShownEvent : UIPanelEvent {
    std::string ToString() const;
};
struct UIPanelHiddenEvent : UIPanelEvent { // only sent for dialogs
    std::string ToString() const;
};

} // namespace Brackwen::Client
