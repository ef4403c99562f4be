#pragma once
// The dialogs of one layer: the one that is shown, those that wait for their turn, and those that were pushed aside and
// come back when the ones before them have closed. BrackwenStackPanelManager has a queue for each layer.
//
// A dialog that comes back is created again, with new data providers; only its entry is kept.
#include "screens/ui/layers/UILayerManager.h"
#include "screens/ui/panels/PanelProviders.h"
#include "screens/ui/panels/ScreenDataProviders.h"

namespace Brackwen::Client {

enum class StackInsertPosition : int32_t {
    Active,     // immediately: the dialog that is shown makes room, and comes back
    NextInLine, // when the dialog that is shown has closed
    SwapTo,     // as Active, but dialogs added as NextInLine while the old one closes are shown before it comes back
    LastInLine  // after all others
};

struct QueuedStackedPanel {
    std::string PanelId;
    std::vector<TypeAndIntent> DataProviders;
    int32_t InstanceId = 0;
    std::function<void(BrackwenStackedPanel&)> Callback; // called each time before it is shown
    bool LoadPanelImmediate = true;
};

class StackedPanelQueue final : public Object {
public:
    StackedPanelQueue(std::string layerId, Ref<UILayerManager> layerManager, Ref<BrackwenStackedPanelProvider> provider,
                      Ref<IDataProvidingService> service, const Ref<Container>& container);

    void ActivatePanel(QueuedStackedPanel entry, StackInsertPosition position);
    bool DeactivatePanel(int32_t instanceId, bool instant);
    void DeactivateAllPanels();
    void SetProvider(Ref<BrackwenStackedPanelProvider> provider) { _provider = std::move(provider); }

    const std::string& LayerId() const noexcept { return _layerId; }
    const std::optional<QueuedStackedPanel>& Displayed() const noexcept { return _displayed; } // may still be loading
    BrackwenStackedPanel* DisplayedPanel() const { return _panel.Get(); }
    bool IsHidden(int32_t instanceId) const;

private:
    void DisplayNextPanel();
    void OnPanelFetchComplete(BrackwenStackedPanel* panel);
    void Show(BrackwenStackedPanel& panel);
    void HideDisplayedPanel();
    void OnPanelHideComplete(PanelBase& panel);
    void OnStackedPanelClosed(BrackwenStackedPanel& panel);
    void LeaveDisplayedPanel();
    void Forget(int32_t instanceId);

    const std::string _layerId;
    const Ref<UILayerManager> _layerManager;
    Ref<BrackwenStackedPanelProvider> _provider;
    const Ref<IDataProvidingService> _service;
    const WeakRef<Container> _container;

    std::vector<QueuedStackedPanel> _pending; // shown before those in `_hidden`, the first one first
    std::vector<QueuedStackedPanel> _hidden;  // pushed aside, or added as NextInLine or LastInLine; the last is next
    std::optional<QueuedStackedPanel> _displayed;
    Handle<BrackwenStackedPanel> _panel;
    ScreenDataProviders _dataProviders;
    bool _isWaitingForFetch = false, _shouldCloseFetchedPanel = false;
};

} // namespace Brackwen::Client
