#pragma once
// Builds a machine's spin button, and forwards each press to the current state. Sequences select the state.
//
//     "Button": {"Type": "SpinButtonStrategy", "MetaData": {"ClickSoundName": "Click"},
//                "Strategies": {"AttachToAnchor": "Corner", "SpinButtonStates": ["Spin", "Stop", "Auto"]}}
//     "wait Button Init", "call Button SetSpinButtonState spin"             the player can now press the button
//     "call Button SaveSpinButtonState", "call Button SetSpinButtonState stop", …, "call Button Enable"
//     "call Button Spin"                                                    after a spin has been shown
//
// A press only requests a change of the machine's state (SpinButtonState.h). DO_SPIN has the same effect as a tap. If
// the request for a spin fails, the sequence that would have enabled the button again has ended, so this strategy
// enables it.
#include "slots/controls/AttachToAnchorStrategy.h"
#include "slots/controls/spin/SpinButtonState.h"

namespace ZodaDerira2::Strategies {

class SpinButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<SpinButtonStrategy>& type);
    static constexpr const char* cCachedBet = "cachedLastBet"; // key of the player's own bet, stored during free spins

    Routine Init();
    void SetSpinButtonState(const Words& names);
    void SaveSpinButtonState() { _savedState = _stateName; }
    void RestoreSpinButtonState();
    void SetAmount();
    void DecrementAmount();
    void Enable();
    void Disable();           // has no effect if the current state forbids it
    void DisableOnlyHitBox(); // doesn't change the button's look
    void Spin();
    void SpinButtonPressed();

    void KeepScreenOn(bool isOn) const; // used while the machine spins automatically
    void Destroyed() override { KeepScreenOn(false); }

    SpinButton& Button() const { return *_button; }
    bool HasButton() const { return static_cast<bool>(_button); }
    SpinButtonState* CurrentState() const { return _state.Get(); }
    Handle<SceneObject> SpinButtonObject;                    // the copy of the template; effects are added to it
    Dictionary<std::string, Handle<SpinButtonState>> States; // by name; other strategies may replace them

private:
    void Handle_DO_SPIN();
    void Handle_CHANGE_WAGER_COMPLETE(const Value& data);
    void Handle_AUTO_SPIN_DISABLED();
    void Handle_NETWORK_REQUEST_FAILED();
    void OnButtonPressedEvent(Ref<BaseButton>) { SpinButtonPressed(); }

    // Accessors for scripts.
    Handle<SpinButton> SpinButtonComponent() const { return _button; }
    Handle<SpinButtonState> CurrentSpinButtonState() const { return _state; }

    Routine BuildEffect(std::string bundle, std::string path, Vec3 position, Ref<SceneObject>& built);
    Routine AddIdleEffect();
    Routine PlaySpinEffect();

    Handle<AttachToAnchorStrategy> AttachToAnchor;
    std::vector<Handle<SpinButtonState>> SpinButtonStates;
    std::string BundleName = "_common/zodaderira2", AssetPath = "Prefabs/SpinButton/SpinButton";
    bool BetBoosterActive = true; // whether to show the tray when bets are boosted
    std::string ClickSoundName;

    std::string IdleObjectName, IdleBundleName = "_common/zodaderira2", IdlePathName;
    float IdleInstantiationDelay = 4;
    Vec3 IdleObjectLocalPosition{-10, 4, -15};
    Handle<SceneObject> IdleObject; // also accessible to scripts
    std::string SpinEffectBundleName = "_common/zodaderira2", SpinEffectPathName;
    Vec3 SpinEffectObjectLocalPosition{0, 0, -15};

    Handle<SpinButton> _button;
    Handle<SpinButtonState> _state;
    std::string _stateName, _savedState;
};

} // namespace ZodaDerira2::Strategies
