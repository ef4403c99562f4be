#include "slots/controls/spin/SpinButtonState.h"

#include "engine/device/Preferences.h"
#include "slots/controls/spin/SpinButtonStrategy.h"
#include "slots/events/AnalyticsEventData.h"
#include "slots/game/StoredValues.h"
#include "slots/model/WagerController.h"
#include "slots/scene/SceneObjects.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SpinButtonState, AViewStrategy,
            (StateName, CanDisableButton, ButtonColor, ChangeGameStateEventData, ExplicitSetAmount, EffectObjectName,
             EffectBundleName, EffectPathName),
            (), "SpinText", "TypeText", "AmountText", "SpinTextPosition", "PersistentEffectObjectName",
            "PersistentEffectBundleName", "PersistentEffectPathName", "PersistentEffectLocalPosition",
            "SecondaryPersistentEffectObjectName", "SecondaryPersistentEffectBundleName",
            "SecondaryPersistentEffectPathName", "SecondaryPersistentEffectLocalPosition", "FinalSpinLine1Text",
            "FinalSpinLine2Text", "FinalSpinLine3Text", "SpinTilWin")
QZ_STRATEGY(SpinButtonSpinState, SpinButtonState, (), ())
QZ_STRATEGY(SpinButtonStopState, SpinButtonState, (ReelSetStrategy, SlamStopActiveDelay), (WaitToEnable))
void SpinButtonSkipState::Describe(DescriptionOf<SpinButtonSkipState>& type) {
    using Self = SpinButtonSkipState;
    type.Base<SpinButtonState>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, DefaultTriggerName)
    QZ_EACH(QZ_STRATEGY_METHOD, SetTriggerName, ResetTriggerName)
    type.Property("CurrentTriggerName", &Self::CurrentTriggerName, &Self::SetCurrentTriggerName);
}
QZ_STRATEGY(SpinButtonVisualSkipState, SpinButtonSkipState, (), ())
QZ_STRATEGY(SpinButtonContinueState, SpinButtonVisualSkipState, (), ())
QZ_STRATEGY(SpinButtonAutoSpinState, SpinButtonState, (), ())
QZ_STRATEGY(SpinButtonBonusSpinState, SpinButtonState, (), ())

static constexpr const char* cAutoSpins = "AutoSpinsRemaining";

SpinButton& SpinButtonState::Button() const { return ButtonStrategy().Button(); }

void SpinButtonState::Execute() {
    PrepareLook();
    if (!ExplicitSetAmount) SetAmount();
}

void SpinButtonState::SetAmount() {
    Button().Show(StateName == "Respin" ? SpinButtonFace::Respin : SpinButtonFace::SpinHoldToAutoSpin);
}

void SpinButtonState::PrepareLook() {
    Button().SetDefaultColor(ButtonColor);
    if (EffectPathName.empty() || _pressEffect) return;
    StopRoutine(_loading);
    _loading = StartRoutine(LoadPressEffect());
}

// Adds the effect as a hidden child of the button, where scripts can modify it. Each press plays a copy.
Routine SpinButtonState::LoadPressEffect() {
    Ref<SceneObject> model;
    co_await Game().GetAsset(EffectBundleName, EffectPathName, model);
    if (!model) co_return;
    const Ref<SceneObject> effect = model->Instantiate(GetWorld());
    effect->Name = EffectObjectName;
    effect->SetActive(false);
    effect->SetParent(ButtonStrategy().SpinButtonObject.Get());
    _pressEffect = effect.Get();
}

void SpinButtonState::PlayPressEffect() {
    if (!_pressEffect) return;
    if (_playing) GetWorld().Destroy(*_playing);
    const Ref<SceneObject> effect =
        Build(Game(), *_pressEffect, {.parent = _pressEffect->Parent(), .offset = LocalPosition(*_pressEffect)});
    effect->Name = "EffectInstance";
    effect->SetActive(true);
    _playing = effect.Get();
}

void SpinButtonSpinState::Init(SpinButtonStrategy& owner) {
    SpinButtonState::Init(owner);
    On(CoreEvents::SPIN_LOCK, &SpinButtonSpinState::Handle_SPIN_LOCK);
    On(CoreEvents::NETWORK_REQUEST_FAILED, &SpinButtonSpinState::Handle_NETWORK_REQUEST_FAILED);
}

void SpinButtonSpinState::Execute() {
    // cCachedBet stores the player's own bet during free spins. If there are none now, the value is stale, because the
    // player left before they ended.
    if (Values().Get<int32_t>("FreeSpinsTotal") == 0) Game().Stored->Delete(SpinButtonStrategy::cCachedBet);
    _wasPressHeld.reset();
    ButtonStrategy().KeepScreenOn(false);
    SpinButtonState::Execute();
}

void SpinButtonSpinState::SetAmount() {
    SpinButtonState::SetAmount();
    Values().Set("LastBetAmount", GetLong(*Game().Stored, WagerController::cLastBet));
}

void SpinButtonSpinState::HandleButtonPress() {
    if (_isLocked) return;
    PlayPressEffect();
    const bool isHeld = ChangeGameStateEventData == "OnAutoSpin";
    // While a sequence runs, further presses don't start another spin. They only continue or stop auto spins that a
    // held press started. If no sequence runs, the previous press had no effect, for example because it was held and
    // the machine only has a transition for "OnSpin".
    const auto* view = Game().View ? Game().View->Get<GameViewController>() : nullptr;
    const bool isFirst = !_wasPressHeld;
    if (!isFirst && (!view || view->IsInSequence())) {
        if (*_wasPressHeld) Values().Set(cAutoSpins, isHeld ? 1 : -1);
        return;
    }
    _wasPressHeld = isHeld;
    if (isHeld)
        Values().Set(cAutoSpins, 1);
    else if (!isFirst || Values().Get<int32_t>("FreeSpinsTotal") == 0)
        Values().Set(cAutoSpins, -1); // stops auto spins; if free spins start instead, auto spins resume after them
    ChangeState(ChangeGameStateEventData);
}

void SpinButtonStopState::Execute() {
    SpinButtonState::Execute();
    if (SlamStopActiveDelay > 0) StartRoutine(WaitToEnable());
}

Routine SpinButtonStopState::WaitToEnable() {
    ButtonStrategy().Disable();
    co_await TimeSpan::FromSeconds(SlamStopActiveDelay);
    if (ButtonStrategy().CurrentState() == this) ButtonStrategy().Enable();
}

void SpinButtonStopState::HandleButtonPress() {
    PlayPressEffect();
    ReelSetStrategy->ForceSlamStop();
    ButtonStrategy().RestoreSpinButtonState();
    ButtonStrategy().Disable();
    DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogStopSpin});
}

void SpinButtonSkipState::SetAmount() {
    if (Values().Get<int64_t>("TotalPayout") > 0) Button().Show(SpinButtonFace::Skip);
}

void SpinButtonSkipState::Execute() {
    if (Values().Get<int64_t>("TotalPayout") <= 0) return;
    PrepareLook();
    ButtonStrategy().Enable();
    SetAmount();
}

void SpinButtonSkipState::HandleButtonPress() {
    PlayPressEffect();
    ButtonStrategy().RestoreSpinButtonState();
    ChangeState("OnSkip");
}

void SpinButtonVisualSkipState::ShowOnly(SpinButtonFace face) {
    PrepareLook();
    Button().SetButtonEnabledWithColor(false, ButtonColor);
    Button().Show(face);
}

void SpinButtonAutoSpinState::Enter() {
    DispatchEvent(ArtEvent::AUTOSPIN_ENTER);
    CanDisableButton = false; // the player must be able to end the auto spins
}

void SpinButtonAutoSpinState::Exit() {
    Button().AutoSpinActive = false; // auto spins are over, whatever has ended them
    DispatchEvent(ArtEvent::AUTOSPIN_LEAVE);
}

void SpinButtonAutoSpinState::Execute() {
    ButtonStrategy().KeepScreenOn(true);
    SpinButtonState::Execute();
}

void SpinButtonAutoSpinState::SetAmount() {
    const bool continues = Values().Get<int32_t>(cAutoSpins) >= 1;
    Button().Show(continues ? SpinButtonFace::AutoSpin : SpinButtonFace::AutoSpinStop);
}

void SpinButtonAutoSpinState::HandleButtonPress() {
    PlayPressEffect();
    Values().Set(cAutoSpins, -1);
    DispatchEvent(ArtEvent::AUTOSPIN_LEAVE);
    ButtonStrategy().Disable();
    Button().Show(SpinButtonFace::AutoSpinStop);
}

void SpinButtonAutoSpinState::Spin() {
    const bool isOver = Values().Get<int32_t>(cAutoSpins) < 0;
    if (isOver) Button().AutoSpinActive = false;
    ChangeState(isOver ? "OnAutoSpinComplete" : "OnOutcomeReceivedComplete");
}

} // namespace ZodaDerira2::Strategies
