#include "screens/ui/panels/StackedPanelQueue.h"

#include "core/logging/QzLogger.h"
#include "screens/binding/lists/RelativeListBinder.h"

namespace Brackwen::Client {

static constexpr const char* cChannel = "StackedPanelQueue";

StackedPanelQueue::StackedPanelQueue(std::string layerId, Ref<UILayerManager> layerManager,
                                     Ref<BrackwenStackedPanelProvider> provider, Ref<IDataProvidingService> service,
                                     const Ref<Container>& container)
    : _layerId(std::move(layerId)), _layerManager(std::move(layerManager)), _provider(std::move(provider)),
      _service(std::move(service)), _container(container) {}

bool StackedPanelQueue::IsHidden(int32_t instanceId) const {
    return std::ranges::find(_hidden, instanceId, &QueuedStackedPanel::InstanceId) != _hidden.end();
}

bool StackedPanelQueue::HasOpened(const std::function<bool(const Ref<IIntent>&)>& isIntent) const {
    const auto isWanted = [&](const QueuedStackedPanel& entry) {
        return std::ranges::any_of(entry.DataProviders, isIntent, &TypeAndIntent::intent);
    };
    return (_displayed && isWanted(*_displayed)) || std::ranges::any_of(_pending, isWanted);
}

void StackedPanelQueue::RemoveHidden(int32_t instanceId) {
    std::erase_if(_hidden, [&](const QueuedStackedPanel& entry) { return entry.InstanceId == instanceId; });
}

void StackedPanelQueue::ActivatePanel(QueuedStackedPanel entry, StackInsertPosition position) {
    using enum StackInsertPosition;
    if (position == LastInLine && _hidden.empty()) position = NextInLine;
    if (position == NextInLine && !_panel && !_isWaitingForFetch) position = Active;
    switch (position) {
    case NextInLine: _hidden.push_back(std::move(entry)); return;
    case LastInLine: _hidden.insert(_hidden.begin(), std::move(entry)); return;
    case SwapTo:
        if (_displayed && !IsHidden(_displayed->InstanceId)) _hidden.push_back(*_displayed);
        break;
    case Active: break;
    default: QzLogger::LogError(cChannel, "Unhandled panel position: {0}", static_cast<int32_t>(position)); return;
    }
    _pending.push_back(std::move(entry));
    if (_isWaitingForFetch) return; // the dialog that is being loaded is shown first
    if (_panel)
        HideDisplayedPanel();
    else
        DisplayNextPanel();
}

void StackedPanelQueue::DisplayNextPanel() {
    if (_panel || _isWaitingForFetch) return; // a handler may already have opened the next dialog
    _displayed.reset();
    _dataProviders.Remove();
    if (!_pending.empty()) {
        _displayed = std::move(_pending.front());
        _pending.erase(_pending.begin());
    } else if (!_hidden.empty()) {
        _displayed = std::move(_hidden.back());
        _hidden.pop_back();
    } else {
        return;
    }
    const QueuedStackedPanel entry = *_displayed;
    _isWaitingForFetch = true; // set before the data providers are created, because they may open or close dialogs
    _dataProviders.Add(*_container.Lock(), _service, entry.DataProviders);
    _provider->FetchPanel(
        entry.PanelId,
        [self = WeakTo(this)](BrackwenStackedPanel* panel) {
            if (const Ref<StackedPanelQueue> queue = self.Lock()) queue->OnPanelFetchComplete(panel);
        },
        entry.LoadPanelImmediate);
}

// If the dialog can't be shown, or has been closed in the meantime, shows the next one.
void StackedPanelQueue::OnPanelFetchComplete(BrackwenStackedPanel* panel) {
    const QueuedStackedPanel entry = *_displayed;
    const auto tryStep = [&](const auto& step) {
        try {
            step();
            return true;
        } catch (...) {
            QzLogger::LogError(cChannel, "The panel {0} can't be shown: {1}", entry.PanelId,
                               MessageOf(std::current_exception()));
            return false;
        }
    };
    const bool isReady = panel && (!entry.Callback || tryStep([&] { entry.Callback(*panel); }));
    _isWaitingForFetch = false;
    const bool isClosed = std::exchange(_shouldCloseFetchedPanel, false);
    if (isReady && !isClosed) {
        if (tryStep([&] { Show(*panel); }) || _panel.Get() != panel) return;
        _panel = nullptr;
    }
    RemoveHidden(entry.InstanceId);
    if (panel) _provider->ReleasePanel(*panel);
    DisplayNextPanel();
}

void StackedPanelQueue::Show(BrackwenStackedPanel& panel) {
    _panel = &panel;
    panel.DataProviders = _dataProviders.Active();
    panel.StackedPanelClosed.Add(WeakDelegate(this, &StackedPanelQueue::OnStackedPanelClosed));
    _layerManager->SetContentLayer(panel, _layerId);
    panel.Initialize();
    panel.Show();
}

void StackedPanelQueue::HideDisplayedPanel() {
    const auto handler = WeakDelegate(this, &StackedPanelQueue::OnPanelHideComplete);
    if (!_panel->AnimateOutComplete.Contains(handler)) _panel->AnimateOutComplete.Add(handler);
    if (_panel->State() != TransitionState::lifecycle_hidden || _panel->IsRevealWaiting()) return _panel->Hide();
    QzLogger::LogWarning(cChannel, "The displayed panel is already hidden. Layer: {0}", _layerId);
    OnPanelHideComplete(*_panel);
}

void StackedPanelQueue::OnPanelHideComplete(PanelBase& panel) {
    panel.AnimateOutComplete.Remove(WeakDelegate(this, &StackedPanelQueue::OnPanelHideComplete));
    if (&panel != _panel.Get()) {
        QzLogger::LogWarning(cChannel, "Unexpected callback for a panel other than the one displayed. Layer: {0}",
                             _layerId);
        return;
    }
    if (_panel->AreActionsComplete()) return; // the dialog has closed for good, and OnStackedPanelClosed() follows
    if (_pending.empty())                     // the dialogs that interrupted this one have been closed in the meantime
        QzLogger::LogWarning(cChannel, "A panel was hidden without any pending panels present. Layer: {0}", _layerId);
    if (!IsHidden(_displayed->InstanceId)) _hidden.push_back(*_displayed);
    ReleaseDisplayedPanel();
    DisplayNextPanel();
}

void StackedPanelQueue::OnStackedPanelClosed(BrackwenStackedPanel& panel) {
    panel.StackedPanelClosed.Remove(WeakDelegate(this, &StackedPanelQueue::OnStackedPanelClosed));
    if (&panel != _panel.Get()) {
        QzLogger::LogWarning(cChannel, "Unexpected callback for a panel other than the one displayed. Layer: {0}",
                             _layerId);
        return;
    }
    RemoveHidden(_displayed->InstanceId); // SwapTo may have added the dialog to _hidden
    ReleaseDisplayedPanel();
    DisplayNextPanel();
}

void StackedPanelQueue::ReleaseDisplayedPanel() {
    const Ref<BrackwenStackedPanel> panel = _panel.Lock();
    _panel = nullptr;
    _displayed.reset();
    // The dialog exists until the end of the frame. If its lists still changed, their rows would look for their data in
    // the next dialog. So would all binders of a dialog that is closed in the frame in which it opens.
    for (auto* binder : panel->Owner().GetAllBelow<SmartBinderBase>())
        if (!binder->IsBound() || dynamic_cast<RelativeListBinder*>(binder)) binder->SetBindingEnabled(false);
    panel->CleanUp();
    _dataProviders.Remove();
    _provider->ReleasePanel(*panel);
}

bool StackedPanelQueue::DeactivatePanel(int32_t instanceId, bool instant) {
    if (_displayed && _displayed->InstanceId == instanceId) {
        if (_isWaitingForFetch) return _shouldCloseFetchedPanel = true;
        if (!_panel) {
            QzLogger::LogWarning(cChannel, "Displayed panel is null.");
            return false;
        }
        const Ref<BrackwenStackedPanel> panel = _panel.Lock();
        if (instant)
            panel->CloseQuickly();
        else
            panel->CloseWithoutAction();
        return true;
    }
    const auto matches = [&](const QueuedStackedPanel& entry) { return entry.InstanceId == instanceId; };
    return std::erase_if(_pending, matches) != 0 || std::erase_if(_hidden, matches) != 0;
}

void StackedPanelQueue::DeactivateAllPanels() {
    _pending.clear();
    _hidden.clear();
    if (const Ref<BrackwenStackedPanel> panel = _panel.Lock())
        panel->CloseWithoutAction();
    else if (_isWaitingForFetch)
        _shouldCloseFetchedPanel = true;
}

} // namespace Brackwen::Client
