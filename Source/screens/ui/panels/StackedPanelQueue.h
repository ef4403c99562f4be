#pragma once
// The dialogs of one layer: the one that is shown, those that are waiting for their turn, and those that were
// interrupted by another dialog and will be shown again. The BrackwenStackPanelManager has a queue for each layer.
//
// Only the queue entry of an interrupted dialog is kept. The dialog and its data providers are created anew when it is
// shown again.
#include "screens/ui/layers/UILayerManager.h"
#include "screens/ui/panels/PanelProviders.h"
#include "screens/ui/panels/ScreenDataProviders.h"

namespace Brackwen::Client {

enum class StackInsertPosition : int32_t {
    Active,     // shown immediately; the current dialog is interrupted and shown again later
    NextInLine, // shown when the current dialog has closed
    SwapTo,     // like Active, but dialogs added as NextInLine while the old one closes are shown before it
    LastInLine  // shown after all other dialogs
};

struct QueuedStackedPanel {
    std::string PanelId;
    std::vector<TypeAndIntent> DataProviders;
    int32_t InstanceId = 0;
    std::function<void(BrackwenStackedPanel&)> Callback; // called each time before the dialog is shown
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
    bool HasOpened(const std::function<bool(const Ref<IIntent>&)>& isIntent) const; // excludes the hidden dialogs

private:
    void DisplayNextPanel();
    void OnPanelFetchComplete(BrackwenStackedPanel* panel);
    void Show(BrackwenStackedPanel& panel);
    void HideDisplayedPanel();
    void OnPanelHideComplete(PanelBase& panel);
    void OnStackedPanelClosed(BrackwenStackedPanel& panel);
    void ReleaseDisplayedPanel();
    void RemoveHidden(int32_t instanceId);

    const std::string _layerId;
    const Ref<UILayerManager> _layerManager;
    Ref<BrackwenStackedPanelProvider> _provider;
    const Ref<IDataProvidingService> _service;
    const WeakRef<Container> _container;

    std::vector<QueuedStackedPanel> _pending; // shown in this order, before those in `_hidden`
    std::vector<QueuedStackedPanel> _hidden;  // interrupted, or added as NextInLine or LastInLine; the last one is next
    std::optional<QueuedStackedPanel> _displayed;
    Handle<BrackwenStackedPanel> _panel;
    ScreenDataProviders _dataProviders;
    bool _isWaitingForFetch = false, _shouldCloseFetchedPanel = false;
};

} // namespace Brackwen::Client
