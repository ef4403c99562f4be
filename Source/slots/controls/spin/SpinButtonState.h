#pragma once
// A state of the spin button. It determines the button's look, the effect of a press, and what happens after a spin.
// The state dispatches CHANGE_STATE to select the machine's next state.
//
//     "Spin":  {"Type": "SpinButtonSpinState"},                             // "OnSpin", or "OnAutoSpin" for a held press
//     "Stop":  {"Type": "SpinButtonStopState", "MetaData": {"StateName": "stop"}, "Strategies": {"ReelSetStrategy": "Reels"}},
//     "Auto":  {"Type": "SpinButtonAutoSpinState", "MetaData": {"StateName": "auto", "ButtonColor": "230,90,60"}}
//
//     class Own final : public SpinButtonState { void HandleButtonPress() override { … } };
//
// The states for free spins are in FreeSpinStates.h. SpinButtonStrategy.h describes how states are selected.
#include "slots/controls/spin/SpinButton.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class SpinButtonStrategy;

class SpinButtonState : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SpinButtonState>& type);

    virtual void Init(SpinButtonStrategy& owner) { _owner = &owner; } // called once
    virtual void Enter() {}                                           // called when the button changes to this state
    virtual void Exit() {}                                            // called when the button changes to another state
    virtual void Execute();                                           // shows this state, even if it is already current
    virtual void SetAmount();                                         // shows the state's face and its current number
    virtual void DecrementAmount() {}
    virtual void HandleButtonPress() { PlayPressEffect(); }
    virtual void Spin() {} // called once a spin's outcome has been shown
    // Sets the event that a press sends: "OnSpin", or "OnAutoSpin" if the button was held.
    void SetChangeGameStateEventData(const std::string& event) { ChangeGameStateEventData = event; }

    std::string StateName = "spin";
    bool CanDisableButton = true; // whether the machine's sequences may disable the button
    Color ButtonColor{108 / 255.0f, 198 / 255.0f, 2 / 255.0f, 1};

protected:
    SpinButtonStrategy& ButtonStrategy() const { return *_owner; }
    SpinButton& Button() const;
    void ChangeState(const std::string& event) const { DispatchEvent(CoreEvents::CHANGE_STATE, event); }
    void PrepareLook(); // sets the button's colour, and loads the press effect
    void PlayPressEffect();

    std::string ChangeGameStateEventData;
    bool ExplicitSetAmount = false; // if true, SetAmount() is called by sequences, not by Execute()

private:
    Routine LoadPressEffect();

    std::string EffectObjectName = "EffectObject", EffectBundleName = "_common/zodaderira2", EffectPathName;
    Handle<SpinButtonStrategy> _owner;
    RoutineId _loading;
    Handle<SceneObject> _pressEffect, _playing;
};

// The state while the machine waits for the player to spin.
class SpinButtonSpinState final : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonSpinState>& type);
    SpinButtonSpinState() { ChangeGameStateEventData = "OnSpin"; }
    void Init(SpinButtonStrategy& owner) override;
    void Execute() override;
    void SetAmount() override;
    void HandleButtonPress() override;

private:
    void Handle_SPIN_LOCK(const Value& isLocked) { _isLocked = isLocked.Is<bool>() && isLocked.As<bool>(); }
    void Handle_NETWORK_REQUEST_FAILED() { _isLocked = false; } // the sequence that would unlock the button has ended
    bool _isLocked = false;
    std::optional<bool> _wasPressHeld; // whether the press that requested the spin was held; empty if there was none
};

// The state while the reels spin. A press stops them.
class SpinButtonStopState final : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonStopState>& type);
    void Execute() override;
    void SetAmount() override { Button().Show(SpinButtonFace::Stop); }
    void HandleButtonPress() override;

private:
    Routine WaitToEnable();

    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    float SlamStopActiveDelay = 0;
};

// The state while a win is shown. A press skips the rest of it.
class SpinButtonSkipState : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonSkipState>& type);
    void Execute() override;
    void SetAmount() override;
    void HandleButtonPress() override;

protected:
    // The trigger name, for scripts. DefaultTriggerName applies until another name is set.
    const std::string& CurrentTriggerName() const { return _triggerName.empty() ? DefaultTriggerName : _triggerName; }
    void SetCurrentTriggerName(const std::string& name) { _triggerName = name; }
    void SetTriggerName(const Words& words) { _triggerName = Word(words, 0, _triggerName); }
    void ResetTriggerName() { _triggerName = DefaultTriggerName; }
    std::string DefaultTriggerName = "Win", _triggerName;
};

// A state in which the button shows SKIP, but can't be pressed. SpinButtonContinueState shows CONTINUE instead.
class SpinButtonVisualSkipState : public SpinButtonSkipState {
public:
    static void Describe(DescriptionOf<SpinButtonVisualSkipState>& type);
    void Execute() override { ShowOnly(SpinButtonFace::Skip); }
    void SetAmount() override { Button().Show(SpinButtonFace::Skip); }
    void HandleButtonPress() override {}

protected:
    void ShowOnly(SpinButtonFace face);
};
class SpinButtonContinueState final : public SpinButtonVisualSkipState {
public:
    static void Describe(DescriptionOf<SpinButtonContinueState>& type);
    void Execute() override { ShowOnly(SpinButtonFace::Continue); }
};

// The state during auto spins, which continue until "AutoSpinsRemaining" is negative. A press ends them after the
// current spin.
class SpinButtonAutoSpinState final : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonAutoSpinState>& type);
    void Enter() override;
    void Exit() override;
    void Execute() override;
    void SetAmount() override;
    void HandleButtonPress() override;
    void Spin() override;
};

class SpinButtonBonusSpinState final : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonBonusSpinState>& type);
    void Execute() override { Button().SetDefaultColor(ButtonColor); }
    void SetAmount() override { Button().SetButtonEnabledWithColor(false, ButtonColor); }
};

} // namespace ZodaDerira2::Strategies
