#include "screens/binding/controls/InputControls.h"

#include "core/injection/Container.h"
#include "engine/animation/Animator.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_COMPONENT(InputControl, SmartControl<InputModel>, TriggerOnScreenKeyboardOffset, ClearTextOnEndEdit,
             InitToCurrentValue, OnValueChangeActionName, SendButton)
QZ_COMPONENT(DropdownBinder, SmartBinder<ChoiceModel>)
QZ_COMPONENT(SliderControl, SmartControl<BoundedNumberModel>, AnimateToValue, AnimateToDuration)
QZ_COMPONENT(ToggleGroupActiveBinder, SmartBinder<PrimitiveModel>, ToggleGroup)
void ToggleControl::Describe(DescriptionOf<ToggleControl>& type) {
    type.Base<SmartControl<ToggleModel>>();
    type.Constructor<>();
    type.Field("animatorBoolName", &ToggleControl::animatorBoolName);
    type.Field("animatorFirstSetTriggerName", &ToggleControl::animatorFirstSetTriggerName);
    type.Field("toggleOnSound", &ToggleControl::toggleOnSound);
    type.Field("toggleOffSound", &ToggleControl::toggleOffSound);
    type.InjectsIfThere(&ToggleControl::_audio);
}

void InputControl::Created() {
    auto* field = Owner().Get<InputField>();
    if (!field) return;
    field->Ended.Add({this, &InputControl::OnEndEdit});
    field->Changed.Add({this, &InputControl::OnInputTextChanged});
    if (!SendButton) return;
    field->Submitted.Add({this, &InputControl::OnSubmitted});
    SendButton->Clicked.Add({this, &InputControl::OnSendButton});
}

void InputControl::Start() {
    SmartControl::Start();
    _actions.On(ActionRegistry, this, {{"Clear", &InputControl::OnClear}, {"Reset", &InputControl::OnReset}});
    if (InitToCurrentValue) OnReset();
}

void InputControl::Show(const InputModel& model) const {
    if (auto* field = Owner().Get<InputField>()) field->SetSilently(model.ToString());
}

void InputControl::OnClear() {
    if (auto* field = Owner().Get<InputField>()) field->SetSilently({});
}

void InputControl::OnReset() {
    if (DataKey.Empty()) return;
    if (const auto model = FindModel(DataKey, TypeOf<InputModel>()).Cast<InputModel>()) Show(*model);
}

void InputControl::TriggerKeyboardAction(const char* action, const std::string& text) const {
    if (TriggerOnScreenKeyboardOffset)
        DataProviderService->HandleAction(*ActionRegistry, action, {Value(StringParam{text})});
}

void InputControl::OnSelect() {
    const auto* field = Owner().Get<InputField>();
    TriggerKeyboardAction("onscreen_input", field ? field->Text() : std::string());
}

void InputControl::OnEndEdit(const std::string& fieldText) {
    const std::string text = fieldText;
    TriggerKeyboardAction("onscreen_input_dismissed", text);
    if (!SendButton) Send(text);
}

// On a desktop, the player can type the next text without clicking the field again.
void InputControl::OnSubmitted(const std::string& text) {
    Send(text);
    if (Screen& screen = Screen::Of(*this); !screen.IsPhone) screen.Input.Select(&Owner());
}

void InputControl::OnSendButton() {
    if (const auto* field = Owner().Get<InputField>()) Send(field->Text());
}

void InputControl::Send(const std::string& fieldText) {
    const std::string text = fieldText; // a copy, because listeners may clear the field
    if (!text.empty()) TriggerAction(Value(StringParam{text}));
    if (ClearTextOnEndEdit) OnClear();
}

// Also sends empty text. Otherwise, the model would keep the last character that the player deleted.
void InputControl::OnInputTextChanged(const std::string& text) {
    if (OnValueChangeActionName.empty()) return;
    const Value param(StringParam{text});
    if (DataKey.Empty())
        ActionRegistry->TriggerAction(OnValueChangeActionName, param);
    else
        DataProviderService->HandleDataAction(DataKey.GetFullKey(), OnValueChangeActionName, {param});
}

void DropdownBinder::Created() {
    auto* dropdown = Owner().Get<Dropdown>();
    if (!dropdown) return;
    dropdown->SetOptions({});
    dropdown->Changed.Add({this, &DropdownBinder::OnChosen});
}

void DropdownBinder::OnChosen(int32_t index) const {
    if (const auto model = DataContext()) model->SetIndex(index);
}

void DropdownBinder::OnDataContextSet() {
    std::vector<std::string> options;
    for (const Ref<ModelBase>& each : *DataContext()->Values()) {
        const auto text = each.As<StringModel>();
        options.push_back(text ? text->Value() : std::string());
    }
    if (auto* dropdown = Owner().Get<Dropdown>()) dropdown->SetOptions(std::move(options));
    Apply();
}

void DropdownBinder::Apply() {
    if (auto* dropdown = Owner().Get<Dropdown>()) dropdown->SetSilently(DataContext()->Index());
}

void SliderControl::Enabled() {
    if (auto* slider = Owner().Get<Slider>()) slider->Changed.Add(_onValueChanged);
}
void SliderControl::Disabled() {
    if (auto* slider = Owner().Get<Slider>()) slider->Changed.Remove(_onValueChanged);
}

void SliderControl::OnSliderValueChanged(float newValue) { TriggerAction(Value(FloatParam{newValue})); }

// Updates the bounds before the value, because the slider clamps new values to its current bounds.
void SliderControl::Apply() {
    auto* slider = Owner().Get<Slider>();
    if (!slider) return;
    const Ref<BoundedNumberModel> model = DataContext();
    slider->_least = model->Min->AsFloat();
    slider->_most = model->Max->AsFloat();
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_tweenSequence);
    const float from = slider->Value(), to = model->Current->AsFloat();
    if (!AnimateToValue) return slider->SetSilently(to);
    _tweenSequence = tweens.Start({.target = slider, .seconds = AnimateToDuration, .step = [slider, from, to](float t) {
                                       slider->SetSilently(Lerp(from, to, t));
                                   }});
}

void ToggleControl::Created() {
    ActionName = "Toggle";
    if (auto* toggle = Owner().Get<Toggle>()) toggle->Changed.Add({this, &ToggleControl::OnToggleClicked});
    if (auto* animator = Owner().Get<Animator>()) animator->KeepsStateWhenDisabled = true;
}

void ToggleControl::Enabled() {
    if (IsBound() && DataContext()) Apply();
}

void ToggleControl::Apply() {
    const bool isOn = DataContext()->Value();
    // Set() also turns off the other toggles of the group, and notifies listeners that show or hide dependent objects.
    if (auto* toggle = Owner().Get<Toggle>()) {
        toggle->Set(isOn);
        toggle->SetSilently(isOn); // needed if the group refused to turn off its last toggle
    }
    auto* animator = Owner().Get<Animator>();
    if (!animator) return;
    animator->SetBool(animatorBoolName, isOn);
    if (!std::exchange(_hasBeenSet, true)) animator->SetTrigger(animatorFirstSetTriggerName);
}

void ToggleControl::OnToggleClicked(bool isOn) {
    const Ref<ToggleModel> model = DataContext();
    if (model && model->Value() == isOn) return; // changed by Apply(), not by the player
    if (model) TriggerAction(Value(BoolParam{isOn}));
    const std::string& sound = isOn ? toggleOnSound : toggleOffSound;
    if (_audio && !sound.empty()) _audio->PostEvent(sound);
    if (auto* animator = Owner().Get<Animator>()) animator->SetBool(animatorBoolName, isOn);
}

void ToggleGroupActiveBinder::Apply() {
    std::vector<Toggle*> visible;
    for (const Handle<Toggle>& toggle : ToggleGroup)
        if (toggle && toggle->Owner().IsActiveSelf()) visible.push_back(toggle.Get());
    if (visible.empty()) return;
    const auto index = static_cast<size_t>(DataContext()->AsInt());
    visible[index < visible.size() ? index : 0]->Set(true);
}

} // namespace Brackwen::Client
