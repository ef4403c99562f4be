#pragma once
// A state of the spin button: its look, what a press does, and what happens once a spin has been shown. CHANGE_STATE
// tells the machine which state follows.
//
//     "Spin":  {"Type": "SpinButtonSpinState"},                             // "OnSpin", or "OnAutoSpin" for a held press
//     "Stop":  {"Type": "SpinButtonStopState", "MetaData": {"StateName": "stop"}, "Strategies": {"ReelSetStrategy": "Reels"}},
//     "Auto":  {"Type": "SpinButtonAutoSpinState", "MetaData": {"StateName": "auto", "ButtonColor": "230,90,60"}}
//
//     class Own final : public SpinButtonState { void HandleButtonPress() override { … } };
//
// The states for free spins are in FreeSpinStates.h. SpinButtonStrategy.h says what calls them.
#include "slots/controls/spin/SpinButton.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class SpinButtonStrategy;

class SpinButtonState : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SpinButtonState>& type);

    virtual void Init(SpinButtonStrategy& owner) { _owner = &owner; } // once
    virtual void Enter() {}                                           // another state was current before
    virtual void Exit() {}                                            // another one is current now
    virtual void Execute();                                           // shows this state, even if it is current already
    virtual void SetAmount();                                         // shows the state's face and its current number
    virtual void DecrementAmount() {}
    virtual void HandleButtonPress() { PlayPressEffect(); }
    virtual void Spin() {} // a spin's outcome has been shown
    // The event of a press: "OnSpin", or "OnAutoSpin" when it was held.
    void SetChangeGameStateEventData(const std::string& event) { ChangeGameStateEventData = event; }

    std::string StateName = "spin";
    bool CanDisableButton = true; // whether the machine's sequences may do so
    Color ButtonColor{108 / 255.0f, 198 / 255.0f, 2 / 255.0f, 1};

protected:
    SpinButtonStrategy& Owning() const { return *_owner; }
    SpinButton& Button() const;
    void ChangeState(const std::string& event) const { DispatchEvent(CoreEvents::CHANGE_STATE, event); }
    void PrepareLook(); // its colour, and the effect of a press
    void PlayPressEffect();

    std::string ChangeGameStateEventData;
    bool ExplicitSetAmount = false; // sequences say when the number changes

private:
    Routine LoadPressEffect();

    std::string EffectObjectName = "EffectObject", EffectBundleName = "_common/zodaderira2", EffectPathName;
    Handle<SpinButtonStrategy> _owner;
    RoutineId _loading;
    Handle<SceneObject> _pressEffect, _playing;
};

// Waits for the player.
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
    void Handle_NETWORK_REQUEST_FAILED() { _isLocked = false; } // the sequence that would unlock it has ended
    bool _isLocked = false;
    std::optional<bool> _isHeld; // whether the first press was held; empty before that press
};

// The reels turn: a press brings them to rest.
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

// A win is shown: a press cuts it short.
class SpinButtonSkipState : public SpinButtonState {
public:
    static void Describe(DescriptionOf<SpinButtonSkipState>& type);
    void Execute() override;
    void SetAmount() override;
    void HandleButtonPress() override;

protected:
    // For scripts. The default applies until another one is set.
    const std::string& CurrentTriggerName() const { return _triggerName.empty() ? DefaultTriggerName : _triggerName; }
    void SetCurrentTriggerName(const std::string& name) { _triggerName = name; }
    void SetTriggerName(const Words& words) { _triggerName = Word(words, 0, _triggerName); }
    void ResetTriggerName() { _triggerName = DefaultTriggerName; }
    std::string DefaultTriggerName = "Win", _triggerName;
};

// States in which the button shows SKIP or CONTINUE, but can't be pressed.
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

// The machine spins by itself while "AutoSpinsRemaining" isn't negative. A press ends that after the spin.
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
