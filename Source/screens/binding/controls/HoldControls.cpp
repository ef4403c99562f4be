#include "screens/binding/controls/HoldControls.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(HoldPressControl, PressControl, AccelerateOverTime, Acceleration, OnTick)
QZ_COMPONENT(LongPressControl, PressControl, RequiredHoldTime, OnLongClick, FillImage)

void HoldPressControl::OnPointerDown(PointerEvent&) {
    _buttonPressed = true;
    Tick();
}

void HoldPressControl::Tick() {
    Invoke(OnTick);
    PerformAction();
}

void HoldPressControl::Release() {
    _buttonPressed = false;
    _downTimer = 0;
    _tickGoal = TICK_TIME;
}

void HoldPressControl::Update() {
    if (!_buttonPressed) return;
    _downTimer += GetWorld().RealFrameSeconds();
    if (_downTimer < _tickGoal - cTimeTolerance) return;
    Tick();
    _downTimer = 0;
    if (AccelerateOverTime) _tickGoal = std::max(_tickGoal * Acceleration, MAX_TICK_TIME);
}

void LongPressControl::Created() {
    PressControl::Created();
    auto* own = Owner().Get<Image>();
    if (!FillImage && own && own->_fill != Fill::All) FillImage = own;
}

template<class I>
void LongPressControl::SendToElementBehind(void (I::*handler)(PointerEvent&), PointerEvent& event) const {
    if (SceneObject* behind = FindHandler<I>(Owner().Parent())) NotifyHandlers(*behind, handler, event);
}

void LongPressControl::OnPointerDown(PointerEvent& event) {
    _buttonPressed = true;
    _hasActed = false;
    SendToElementBehind(&IPointerDownHandler::OnPointerDown, event);
}

void LongPressControl::OnPointerUp(PointerEvent& event) {
    Reset();
    SendToElementBehind(&IPointerUpHandler::OnPointerUp, event);
}

void LongPressControl::OnPointerClick(PointerEvent& event) {
    if (!_hasActed) SendToElementBehind(&IPointerClickHandler::OnPointerClick, event);
}

void LongPressControl::Reset() {
    _buttonPressed = false;
    _downTimer = 0;
    ShowProgress();
}

void LongPressControl::ShowProgress() const {
    if (FillImage) FillImage->_fillAmount = RequiredHoldTime > 0 ? _downTimer / RequiredHoldTime : 0;
}

void LongPressControl::Update() {
    if (!_buttonPressed) return;
    _downTimer += GetWorld().RealFrameSeconds();
    ShowProgress();
    if (_downTimer < RequiredHoldTime - cTimeTolerance) return;
    _hasActed = true;
    Reset();
    Invoke(OnLongClick);
    PerformAction();
}

} // namespace Brackwen::Client
