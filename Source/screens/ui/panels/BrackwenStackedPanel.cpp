#include "screens/ui/panels/BrackwenStackedPanel.h"

#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "game/EventDomains.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/PanelServices.h"

#include <ranges>

namespace Brackwen::Client {

void BrackwenStackedPanel::Describe(DescriptionOf<BrackwenStackedPanel>& type) {
    type.Base<PanelBase>();
    type.Constructor<>();
    type.InjectsIfThere(&BrackwenStackedPanel::_stackPanelManager, &BrackwenStackedPanel::_telemetryHelper);
}

static void RunOnce(std::function<void()>& action) {
    if (const auto taken = std::exchange(action, nullptr)) taken();
}

bool BrackwenStackedPanel::Initialize() {
    if (CanvasGroup) CanvasGroup->Alpha = 0;
    return true;
}

void BrackwenStackedPanel::CleanUp() {
    _areActionsComplete = false;
    StackedPanelClosed = {};
    CloseAction = DefaultAction = nullptr;
    DataProviders.clear();
}

Ref<ModelBase> BrackwenStackedPanel::FindOwnModel(DataKeyPath key, const Type& wanted) {
    for (const auto& provider : DataProviders | std::views::reverse)
        if (Ref<ModelBase> model = provider->FindModel(key, wanted)) return model;
    return nullptr;
}

void BrackwenStackedPanel::Destroyed() {
    CleanUp();
    PanelBase::Destroyed();
}

// A dialog that is closed during its opening animation doesn't become interactable.
void BrackwenStackedPanel::OnShowComplete() {
    if (CanvasGroup && Transitions()->DesiredTransitionState() == TransitionState::revealed)
        CanvasGroup->Interactable = true;
    PanelBase::OnShowComplete();
}

void BrackwenStackedPanel::AnimateOut() {
    if (CanvasGroup) CanvasGroup->Interactable = false;
    PanelBase::AnimateOut();
}

void BrackwenStackedPanel::OnHideComplete() {
    const Ref<BrackwenStackedPanel> keepAlive = RefTo(this);
    PanelBase::OnHideComplete();
    if (_areActionsComplete) TriggerPanelClosed();
    PublishGlobal(Sim::ClientEventDomains::Presentation(), UIPanelHiddenEvent{{keepAlive}});
}

void BrackwenStackedPanel::BeginClosing(const char* telemetryAction, bool closesTapTips) {
    _areActionsComplete = true;
    if (closesTapTips && _stackPanelManager && _stackPanelManager->IsTapTipActive())
        _stackPanelManager->CloseAllTapTips();
    if (_telemetryHelper) _telemetryHelper->ButtonTap(Owner().Name, telemetryAction);
}

void BrackwenStackedPanel::CloseWithDefaultAction() {
    BeginClosing("close_with_action", false);
    RunOnce(DefaultAction);
    RunOnce(CloseAction);
    Hide();
}

void BrackwenStackedPanel::CloseWithoutAction() {
    if (IsDestroyed()) return;
    BeginClosing("close_without_action", true);
    RunOnce(CloseAction);
    Hide();
}

void BrackwenStackedPanel::CloseWithoutAnyAction() {
    BeginClosing("close_without_any_action", true);
    CloseAction = nullptr;
    Hide();
}

void BrackwenStackedPanel::CloseQuickly() {
    BeginClosing("close_quickly", false);
    RunOnce(CloseAction);
    CancelReveal();
    PreAnimateOut();
    OnHide.Raise(*this);
    if (Transitions()) Transitions()->HideImmediate(); // ends any animation that is still running
    OnHideComplete();
}

} // namespace Brackwen::Client
