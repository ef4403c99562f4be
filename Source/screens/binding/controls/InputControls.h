#pragma once
// Controls for text fields, sliders, toggles and dropdowns. Each control shows its model and sends the player's input
// to the model as actions.
//
//     {"type": "InputField", …}, {"type": "InputControl", "DataKey": "Profile.Name", "ActionName": "Set"}
//     {"type": "Slider", …}, {"type": "SliderControl", "DataKey": "Settings.Volume", "ActionName": "Set"}
//     {"type": "Toggle", …}, {"type": "ToggleControl", "DataKey": "Settings.Music"}
//     {"type": "Dropdown", …}, {"type": "DropdownBinder", "DataKey": "Settings.Language"}
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "screens/binding/SmartControl.h"
#include "screens/binding/models/InputModels.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class QzAudioManager;

// The action "Clear" empties the field. The action "Reset" restores the model's text.
class InputControl final : public SmartControl<InputModel>, public ISelectHandler {
public:
    static void Describe(DescriptionOf<InputControl>& type);

    bool TriggerOnScreenKeyboardOffset = true; // whether to trigger "onscreen_input" and "onscreen_input_dismissed"
    bool ClearTextOnEndEdit = false;
    bool InitToCurrentValue = false;
    std::string OnValueChangeActionName; // action sent on each edit; ActionName is sent when editing ends
    // If set, only this button and the Enter key send the text. Otherwise, it is also sent when the field loses focus.
    Handle<Button> SendButton;

    void Created() override;
    void Start() override;
    void OnSelect() override;

protected:
    void Apply() override { Show(*DataContext()); }

private:
    void OnClear();
    void OnReset();
    void OnEndEdit(const std::string& text);
    void OnSubmitted(const std::string& text);
    void OnSendButton();
    void Send(const std::string& text);
    void OnInputTextChanged(const std::string& text);
    void Show(const InputModel& model) const;
    void TriggerKeyboardAction(const char* action, const std::string& text) const;
    ActionSubscriber _actions;
};

class DropdownBinder final : public SmartBinder<ChoiceModel> {
public:
    static void Describe(DescriptionOf<DropdownBinder>& type);
    void Created() override;

protected:
    void OnDataContextSet() override;
    void Apply() override;

private:
    void OnChosen(int32_t index) const;
};

class SliderControl final : public SmartControl<BoundedNumberModel> {
public:
    static void Describe(DescriptionOf<SliderControl>& type);
    bool AnimateToValue = false; // if false, the slider jumps to new values
    float AnimateToDuration = 0.25f;

    void Enabled() override;
    void Disabled() override;

protected:
    void Apply() override;

private:
    void OnSliderValueChanged(float newValue);
    const Core::WeakAction<float> _onValueChanged{this, &SliderControl::OnSliderValueChanged};

    TweenId _tweenSequence;
};

class ToggleControl final : public SmartControl<ToggleModel> {
public:
    static void Describe(DescriptionOf<ToggleControl>& type);
    // Parameters of the Animator on the same object, if any: a bool for the state, and a trigger that is set only once,
    // when the initial state is shown.
    std::string animatorBoolName = "IsOn", animatorFirstSetTriggerName = "FirstSet";
    std::string toggleOnSound = "Play_ui_button_click", toggleOffSound = "Play_ui_button_click";

    void Created() override;
    void Enabled() override;

protected:
    void Apply() override;

private:
    void OnToggleClicked(bool isOn);

    Ref<QzAudioManager> _audio;
    bool _hasBeenSet = false;
};

// Turns on the visible toggle whose index is the model's value, or the first one if the index is out of range.
class ToggleGroupActiveBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<ToggleGroupActiveBinder>& type);
    std::vector<Handle<Toggle>> ToggleGroup;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
