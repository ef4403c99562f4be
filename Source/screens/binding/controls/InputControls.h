#pragma once
// The controls for text fields, sliders, toggles and dropdowns. They show their model, and send it the player's input
// as actions.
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

// The action "Clear" empties the field; "Reset" shows the model's text again.
class InputControl final : public SmartControl<InputModel>, public ISelectHandler {
public:
    static void Describe(DescriptionOf<InputControl>& type);

    bool TriggerOnScreenKeyboardOffset = true; // triggers "onscreen_input" and "onscreen_input_dismissed"
    bool ClearTextOnEndEdit = false;
    bool InitToCurrentValue = false;
    std::string OnValueChangeActionName; // sent with each edit; ActionName is sent at the end
    // If set, only this and the Enter key send the text. A player who taps elsewhere can continue later.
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
    void OnSendButton();
    void Send(const std::string& text);
    void OnInputTextChanged(const std::string& text);
    void Show(const InputModel& model) const;
    void Tell(const char* action, const std::string& text) const;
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
    bool AnimateToValue = false; // else it jumps there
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
    // Parameters of the Animator on its object, if it has one: a bool for the state, and a trigger that is set only
    // once, when the first state is shown.
    std::string animatorBoolName = "IsOn", animatorFirstSetTriggerName = "FirstSet";
    std::string toggleOnSound = "Play_ui_button_click", toggleOffSound = "Play_ui_button_click";

    void Created() override;
    void Enabled() override;

protected:
    void Apply() override;

private:
    void OnToggleClicked(bool isOn);

    Ref<QzAudioManager> _audio;
    bool _firstSet = false;
};

// The model's value is an index among the visible toggles: turns on that toggle, or the first one if there is none.
class ToggleGroupActiveBinder final : public SmartBinder<PrimitiveModel> {
public:
    static void Describe(DescriptionOf<ToggleGroupActiveBinder>& type);
    std::vector<Handle<Toggle>> ToggleGroup;

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
