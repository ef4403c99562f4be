#include "features/ActionDialog.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(ActionDialog, BrackwenStackedPanel, ClosesOn, BackAction)

void ActionDialog::Show() {
    BrackwenStackedPanel::Show();
    for (const std::string& action : ClosesOn) _actions.On(_uiActionReg, action, this, &ActionDialog::OnClose);
}

// Without a BackAction, the dialog registers a handler that does nothing, so that the back button doesn't reach the
// panels below it. The handlers of the dialog's pages and close buttons are registered later, and take precedence.
void ActionDialog::Enabled() {
    BrackwenStackedPanel::Enabled();
    if (BackAction.empty()) AddBackHandler();
}

void ActionDialog::OnBackButtonPressed() {
    if (!BackAction.empty()) _uiActionReg->TryTriggerAction(BackAction);
}

void ActionDialog::OnClose(const Value& isImmediate) {
    if (AreActionsComplete()) return;
    if (isImmediate.Is<bool>() && isImmediate.As<bool>())
        CloseQuickly();
    else
        CloseWithoutAction();
}

void ActionDialog::ReleaseAll() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

void ActionTimeline::Describe(DescriptionOf<ActionTimeline>& type) {
    using Self = ActionTimeline;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Action, _player, Skips)
    type.Injects(&Self::_actionRegistry);
}

void ActionTimeline::Start() {
    _actions.On(_actionRegistry, Action, this, &ActionTimeline::OnAction);
    if (_player) _player->Stopped.Add({this, &ActionTimeline::OnStopped});
}

void ActionTimeline::OnStopped(const Ref<Engine::TimelinePlayer>& player) {
    if (player->IsActive() || player->IsDestroyed()) return;
    player->SetTime(player->Duration());
    player->Evaluate();
    player->SetTime(0);
}

void ActionTimeline::OnAction(const Value& change) {
    if (!_player || (change.Is<int32_t>() && change.As<int32_t>() == 0)) return;
    if (Skips) {
        if (!_player->IsPlaying()) return;
        _player->SetTime(_player->Duration());
        return _player->Evaluate();
    }
    _player->Stop();
    _player->Play();
}

void ActionWhenShown::Describe(DescriptionOf<ActionWhenShown>& type) {
    using Self = ActionWhenShown;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Action, Delay)
    type.Injects(&Self::_actionRegistry);
}

void ActionWhenShown::Enabled() {
    _waiting = GetWorld().Animations.CallLater(this, Delay, [this] { _actionRegistry->TryTriggerAction(Action); });
}

void ActionWhenShown::Disabled() { GetWorld().Animations.Stop(_waiting); }

void ActionTrigger::Describe(DescriptionOf<ActionTrigger>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("Trigger", &ActionTrigger::Trigger);
    type.Injects(&ActionTrigger::_actionRegistry);
}

} // namespace Brackwen::Client
