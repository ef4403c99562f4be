#include "screens/ui/widgets/Switches.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/binding/binders/ValueBinders.h"

namespace Brackwen::Client {

QZ_COMPONENT(ToggleVisibilityHelper, Component, Targets)
QZ_COMPONENT(ToggleElement, Component, Element, DefaultEnabled)
QZ_COMPONENT(AddToToggleGroup, Component)
QZ_COMPONENT(PressAndHoldToggle, Component, _toHide, _toShow)
QZ_COMPONENT(ActiveObjectBaseOnIntValue, Component, targetObjects)
QZ_COMPONENT(SceneObjectStateListener, Component)

void ToggleVisibilityHelper::Created() {
    _toggle = Owner().Get<Toggle>();
    if (_toggle) _toggle->Changed.Add({this, &ToggleVisibilityHelper::SetTargetsActiveValue});
}

void ToggleVisibilityHelper::Start() {
    if (_toggle) SetTargetsActiveValue(_toggle->IsOn());
}

void ToggleVisibilityHelper::SetTargetsActiveValue(bool isActive) {
    for (const Handle<SceneObject>& target : Targets)
        if (target) target->SetActive(isActive);
}

void ToggleElement::Created() {
    _toggle = Owner().Get<Toggle>();
    if (_toggle) _toggle->Changed.Add({this, &ToggleElement::OnToggleChanged});
}

void ToggleElement::Enabled() {
    if (_toggle) _toggle->Set(DefaultEnabled);
    OnToggleChanged(_toggle && _toggle->IsOn());
}

void ToggleElement::OnToggleChanged(bool isOn) {
    if (Element) Element->SetActive(isOn);
}

void AddToToggleGroup::Start() {
    auto* toggle = Owner().Get<Toggle>();
    auto* group = Owner().GetAbove<ToggleGroup>();
    if (toggle && group) toggle->Join(group);
    GetWorld().Destroy(*this);
}

void PressAndHoldToggle::OnPointerDown(PointerEvent&) {
    if (!_before.empty()) return; // another finger is already holding it
    const auto set = [&](const std::vector<Handle<SceneObject>>& objects, bool isActive) {
        for (const Handle<SceneObject>& object : objects) {
            if (!object) continue;
            _before.emplace_back(object, object->IsActiveSelf());
            object->SetActive(isActive);
        }
    };
    set(_toHide, false);
    set(_toShow, true);
}

void PressAndHoldToggle::OnPointerUp(PointerEvent&) {
    const auto before = std::exchange(_before, {});
    for (auto each = before.rbegin(); each != before.rend(); ++each)
        if (each->first) each->first->SetActive(each->second);
}

void ActiveObjectBaseOnIntValue::Created() {
    auto* binder = Owner().Get<IntBinder>();
    if (!binder) return;
    binder->ValueChanged.Add(WeakDelegate(this, &ActiveObjectBaseOnIntValue::OnValueChange));
    OnValueChange(binder->Value);
}

void ActiveObjectBaseOnIntValue::OnValueChange(int32_t value) {
    for (size_t i = 0; i < targetObjects.size(); ++i)
        if (targetObjects[i]) targetObjects[i]->SetActive(static_cast<int32_t>(i) == value);
}

} // namespace Brackwen::Client
