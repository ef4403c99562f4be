#include "slots/controls/spin/SpinButtonStrategy.h"

#include "engine/ui/Screen.h"
#include "slots/bonus/boost/BetTierController.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

void SpinButtonStrategy::Describe(DescriptionOf<SpinButtonStrategy>& type) {
    using Self = SpinButtonStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, AttachToAnchor, SpinButtonStates, BundleName, AssetPath, BetBoosterActive, ClickSoundName,
            IdleObjectName, IdleBundleName, IdlePathName, IdleInstantiationDelay, IdleObjectLocalPosition,
            SpinEffectBundleName, SpinEffectPathName, SpinEffectObjectLocalPosition, IdleObject, SpinButtonObject)
    QZ_EACH(QZ_STRATEGY_METHOD, Init, SetSpinButtonState, SaveSpinButtonState, RestoreSpinButtonState, SetAmount,
            DecrementAmount, Enable, Disable, DisableOnlyHitBox, Spin, SpinButtonPressed, AddIdleEffect, PlaySpinEffect)
    type.Property("SpinButtonComponent", &Self::SpinButtonComponent);
    type.Property("CurrentSpinButtonState", &Self::CurrentSpinButtonState);
    type.Mark(IgnoredKeys{{"EffectPathName", "PersistentEffectPathName", "SecondaryPersistentEffectPathName"}});
}

Routine SpinButtonStrategy::Init() {
    Ref<SceneObject> built;
    co_await AttachToAnchor->BuildControl("SpinButton", BundleName, AssetPath, built);
    SpinButtonObject = built.Get();
    _button = built ? built->GetBelow<SpinButton>() : nullptr;
    if (!_button) co_return QzLogger::LogError("Slots", "{0} of {1} has no SpinButton.", AssetPath, BundleName);

    for (const auto& state : SpinButtonStates) {
        if (!States.TryAdd(state->StateName, state))
            throw InvalidOperationException("Two states of the spin button are called " + state->StateName + ".");
        state->Init(*this);
    }
    if (!IdlePathName.empty()) StartRoutine(AddIdleEffect());
    _button->ShowTray(BetBoosterActive && Game().Service<BetTierController>().HasBetBoost());
    _button->ButtonPressedEvent.Add({this, &SpinButtonStrategy::OnButtonPressedEvent});
    On(CoreEvents::CHANGE_WAGER_COMPLETE, &SpinButtonStrategy::Handle_CHANGE_WAGER_COMPLETE);
    On(CoreEvents::DO_SPIN, &SpinButtonStrategy::Handle_DO_SPIN);
    On(CoreEvents::AUTO_SPIN_DISABLED, &SpinButtonStrategy::Handle_AUTO_SPIN_DISABLED);
    On(CoreEvents::NETWORK_REQUEST_FAILED, &SpinButtonStrategy::Handle_NETWORK_REQUEST_FAILED);
    Enable();
}

Routine SpinButtonStrategy::BuildEffect(std::string bundle, std::string path, Vec3 position, Ref<SceneObject>& built) {
    return BuildSceneObject(Game(), bundle, path, built, {.parent = &*SpinButtonObject, .offset = position});
}

Routine SpinButtonStrategy::AddIdleEffect() {
    if (!_button) co_return;
    SceneObject* const existing = IdleObjectName.empty() ? nullptr : SpinButtonObject->Find(IdleObjectName);
    if (existing) {
        IdleObject = existing;
        co_return SetLocalPosition(*existing, IdleObjectLocalPosition);
    }
    co_await TimeSpan::FromSeconds(IdleInstantiationDelay);
    Ref<SceneObject> effect;
    co_await BuildEffect(IdleBundleName, IdlePathName, IdleObjectLocalPosition, effect);
    if (!effect) co_return;
    effect->Name = IdleObjectName;
    IdleObject = effect.Get();
}

Routine SpinButtonStrategy::PlaySpinEffect() {
    Ref<SceneObject> effect;
    if (_button) co_await BuildEffect(SpinEffectBundleName, SpinEffectPathName, SpinEffectObjectLocalPosition, effect);
}

void SpinButtonStrategy::SetSpinButtonState(const Words& names) {
    const std::string name = Word(names, 0);
    const auto* state = States.Find(name);
    if (!state || !*state) throw KeyNotFoundException("The spin button has no state " + name + ".");
    const Handle<SpinButtonState> previous = std::exchange(_state, *state);
    if (std::exchange(_stateName, name) != name && previous) { // a state with the same name needs no Exit() or Enter()
        // Cancels the current touch, so that a press on STOP doesn't also start the next spin.
        _button->CancelTouch();
        previous->Exit();
        _state->Enter();
    }
    _state->Execute();
}

void SpinButtonStrategy::RestoreSpinButtonState() {
    if (!_savedState.empty()) SetSpinButtonState({_savedState});
}

void SpinButtonStrategy::SetAmount() {
    if (_state) _state->SetAmount();
}
void SpinButtonStrategy::DecrementAmount() {
    if (_state) _state->DecrementAmount();
}
void SpinButtonStrategy::Spin() {
    if (_state) _state->Spin();
}

void SpinButtonStrategy::Enable() {
    if (_button) _button->SetButtonEnabled(true);
}
void SpinButtonStrategy::Disable() {
    if (_button && (!_state || _state->CanDisableButton)) _button->SetButtonEnabled(false);
}
void SpinButtonStrategy::DisableOnlyHitBox() {
    if (_button) _button->BaseButton::SetButtonEnabled(false);
}

void SpinButtonStrategy::KeepScreenOn(bool isOn) const {
    if (Screen* screen = Screen::Find(Owner())) screen->StaysAwake = isOn;
}

void SpinButtonStrategy::SpinButtonPressed() {
    PlaySound(ClickSoundName);
    if (!_state) return;
    _state->SetChangeGameStateEventData(_button->AutoSpinActive ? "OnAutoSpin" : "OnSpin");
    _state->HandleButtonPress();
}

void SpinButtonStrategy::Handle_DO_SPIN() {
    _button->ResetAutoSpinActive();
    SpinButtonPressed();
}

void SpinButtonStrategy::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (data.Is<BetResponse>() && data.As<BetResponse>()._totalBet >= 0) SetAmount();
}

void SpinButtonStrategy::Handle_AUTO_SPIN_DISABLED() { _button->AutoSpinActive = false; }

void SpinButtonStrategy::Handle_NETWORK_REQUEST_FAILED() {
    for (const auto& [name, state] : States) {
        if (!dynamic_cast<SpinButtonSpinState*>(state.Get())) continue;
        StopAutoSpins(Game());
        SetSpinButtonState({name});
        return Enable();
    }
}

} // namespace ZodaDerira2::Strategies
