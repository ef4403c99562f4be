#include "engine/ui/Toggle.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"

namespace Qz::Engine {

// Some players touch the glass twice when they mean to tap once. The second touch must not undo the first.
static constexpr TimeSpan cSecondTouch = TimeSpan::FromMilliseconds(250);

QZ_COMPONENT(ToggleGroup, Component, _mayBeNone)
QZ_COMPONENT(Toggle, Selectable, _isOn, _mark, _group)

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> toggles;
    for (const Handle<Toggle>& toggle : _toggles)
        if (toggle && toggle->_group.Get() == this) toggles.push_back(toggle.Get());
    return toggles;
}

Toggle* ToggleGroup::SelectedToggle() const {
    for (Toggle* toggle : Toggles())
        if (toggle->IsOn()) return toggle;
    return nullptr;
}

void Toggle::Created() {
    Join(_group.Get());
    SetSilently(_isOn);
}

void Toggle::Join(ToggleGroup* group) {
    _group = group;
    if (!group) return;
    std::erase_if(group->_toggles, [&](const Handle<Toggle>& toggle) { return !toggle || toggle.Get() == this; });
    group->_toggles.push_back(this);
    if (!_isOn) return;
    for (Toggle* other : group->Toggles())
        if (other != this) other->SetSilently(false);
}

void Toggle::Set(bool isOn) {
    if (isOn == _isOn || (!isOn && _group && !_group->_mayBeNone)) return;
    const Handle<Toggle> before = isOn && _group ? _group->SelectedToggle() : nullptr;
    if (before) before->SetSilently(false);
    SetSilently(isOn);
    if (before) before->Changed.Invoke(false);
    Changed.Invoke(isOn);
}

void Toggle::SetSilently(bool isOn) {
    _isOn = isOn;
    if (_mark) _mark->SetActive(isOn);
}

void Toggle::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    const bool canTurnOff = !_group || _group->_mayBeNone; // otherwise, a second touch undoes nothing
    _isSecondTouch = canTurnOff && _lastTap && GetWorld().GameTime.Elapsed() - *_lastTap < cSecondTouch;
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (std::exchange(_isSecondTouch, false) || !IsInteractable()) return;
    _lastTap = GetWorld().GameTime.Elapsed();
    Set(!_isOn);
}

} // namespace Qz::Engine
