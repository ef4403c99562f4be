#include "screens/binding/controls/ButtonControl.h"

#include "core/injection/Container.h"
#include "engine/ui/Selectable.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/transitions/TransitionManager.h"

namespace Brackwen::Client {

static constexpr const char* BUTTON_ACTION_FAIL_ID = "button_control"; // id of the tip for refused actions

void ButtonControl::Describe(DescriptionOf<ButtonControl>& type) {
    type.Base<PressControl>();
    type.Constructor<>();
    type.Field("DisableOnClick", &ButtonControl::DisableOnClick);
    type.Field("DisableDuration", &ButtonControl::DisableDuration);
    type.Field("EnableDelayDuration", &ButtonControl::EnableDelayDuration);
    type.Field("UnSuccessMessage", &ButtonControl::UnSuccessMessage);
    type.Field("UnSuccessTipSize", &ButtonControl::UnSuccessTipSize);
    type.Field("UnSuccessTipOffset", &ButtonControl::UnSuccessTipOffset);
    type.Field("TipLifeTime", &ButtonControl::TipLifeTime);
    type.Field("ArrowTipDirection", &ButtonControl::ArrowTipDirection);
    type.Method("Button_OnClick", &ButtonControl::Button_OnClick);
    type.InjectsIfThere(&ButtonControl::_telemetryHelper, &ButtonControl::_stackPanelManager);
}

void ButtonControl::LockFor(float seconds) {
    _lockedUntil = std::max(_lockedUntil, GetWorld().GameTime.Elapsed() + TimeSpan::FromSeconds(seconds));
}

void ButtonControl::Button_OnClick() {
    const auto* button = Owner().Get<Selectable>();
    if ((button && !button->IsInteractable()) || GetWorld().GameTime.Elapsed() < _lockedUntil) return;
    const Ref<ButtonControl> keepAlive = RefTo(this);
    if (DisableOnClick) LockFor(DisableDuration);
    const std::string id = GetButtonId();
    if (!PerformAction()) HandleUnSuccessMessage();
    if (!_telemetryHelper) return;
    std::vector<std::string> roots;
    for (const DataKeyRoot& param : PressControl::ActionParams)
        roots.push_back(param.Segments.empty() ? "" : param.Segments.front().Name);
    _telemetryHelper->ButtonTap(id, ActionName, roots);
}

// Returns the path from the panel to the button, such as "Shop.Offers.Buy".
std::string ButtonControl::GetButtonId() const {
    std::string id = Owner().Name;
    for (const SceneObject* object = Owner().Parent(); object; object = object->Parent()) {
        id = object->Name + "." + id;
        if (object->Get<TransitionManager>()) break;
    }
    return id;
}

void ButtonControl::HandleUnSuccessMessage() {
    if (UnSuccessMessage.empty() || !_stackPanelManager) return;
    const auto handler = WeakDelegate(this, &ButtonControl::OnShowTapTip);
    ActionRegistry->RemoveActionListener("show_tap_tip", handler); // removes the listener of an earlier tap, if any
    ActionRegistry->AddActionListener("show_tap_tip", handler);
    const auto tip = New<GenericTapTipAutoHideIntent>();
    tip->Message = UnSuccessMessage;
    tip->Size = {UnSuccessTipSize.x, UnSuccessTipSize.y, 0};
    tip->LifeTime = TipLifeTime;
    tip->ArrowDirection = ArrowTipDirection;
    _stackPanelManager->ActivateTapTipAutoHide(BUTTON_ACTION_FAIL_ID, tip);
}

// Moves the new tip to the button.
void ButtonControl::OnShowTapTip(const std::string&, const Value& param) {
    if (!Owner().IsActive()) return;
    ActionRegistry->RemoveActionListener("show_tap_tip", WeakDelegate(this, &ButtonControl::OnShowTapTip));
    const auto* tipParam = param.Is<ShowTapTipParam>() ? &param.As<ShowTapTipParam>() : nullptr;
    if (!tipParam || tipParam->TapTipId != BUTTON_ACTION_FAIL_ID) return;
    BrackwenStackedPanel* panel = _stackPanelManager->GetPanel(tipParam->PanelId);
    if (!panel) return;
    SceneObject& tip = panel->Owner();
    tip.SetWorldPosition(Owner().WorldPosition());
    tip.Place.position = tip.Place.position + UnSuccessTipOffset;
}

} // namespace Brackwen::Client
