#include "slots/controls/bets/BetsicleUIController.h"

#include "core/localization/Translated.h"
#include "engine/animation/Animator.h"
#include "engine/device/Preferences.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "slots/bonus/boost/BetTierController.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundManager.h"

namespace ZodaDerira2 {

void PopsicleButton::Describe(DescriptionOf<PopsicleButton>& type) {
    using Self = PopsicleButton;
    type.Base<BaseButton>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, lockObject, toColor)
    QZ_EACH(QZ_COMPONENT_METHOD, SetColor, SetText, OnAutoSpin, SetClickable)
    type.Property("locked", &Self::IsLocked, &Self::SetLocked);
    type.Mark(IgnoredKeys{{"unlockLevel", "clickable", "showLock"}});
}
QZ_COMPONENT_IGNORING(BetsicleUIController, Component,
                      (plusButton, minusButton, plusBetButton, minusBetButton, betMaxButton, helpButton, messageText,
                       paylineWinText, totalWinText, betAmountText, messageBar, maskCollider, betIdleEffectInst,
                       betActiveEffectInst, tierAnimator, schwingAnimator),
                      "uiObject", "showPosition", "hidePosition")
QZ_COMPONENT(BetsicleUI, BetsicleUIController)

static constexpr Color cGray{0.5f, 0.5f, 0.5f, 1}, cWhite;
static constexpr const char* cLastTier = "LastBetTier";

void PopsicleButton::ShowAvailability(bool isUsable, bool isLocked) {
    SetLocked(isLocked);
    SetColor(isUsable ? cWhite : cGray);
}
void PopsicleButton::SetLocked(bool isLocked) {
    _isLocked = isLocked;
    if (lockObject) lockObject->SetActive(isLocked);
}
void PopsicleButton::SetColor(const Color& color) {
    if (toColor) toColor->Tint = color;
}
void PopsicleButton::SetText(const std::string& text, const std::string&) {
    if (auto* label = Owner().GetBelow<Label>()) label->_text = text;
}

void BetsicleUIController::Init(std::string bundle) {
    using Self = BetsicleUIController;
    _bundle = std::move(bundle);
    if (!std::exchange(_isSubscribed, true)) { // a later stage may call Init() again
        if (plusButton) plusButton->ButtonPressedEvent.Add({this, &Self::OnPlusButtonPress});
        if (minusButton) minusButton->ButtonPressedEvent.Add({this, &Self::OnMinusButtonPress});
        if (betMaxButton) betMaxButton->ButtonPressedEvent.Add({this, &Self::OnBetMaxButtonPress});
        if (helpButton) helpButton->ButtonPressedEvent.Add({this, &Self::OnHelpButtonPress});
    }
    if (totalWinText) totalWinText->Owner().SetActive(false);

    _events = EventsGroup(Game().Events);
    _events.RegisterEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, HandlerOf(this, &Self::OnCurrentTierChanged));
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_LEVEL_LOCKED, HandlerOf(this, &Self::OnWagerChangeLocked));
    _events.RegisterEvent(CoreEvents::PLAYER_LEVEL_UP, HandlerOf(this, &Self::OnUserLevelChange));
    _events.RegisterEvent(CoreEvents::CHANGE_WAGER_COMPLETE, HandlerOf(this, &Self::Handle_CHANGE_WAGER_COMPLETE));
    _events.RegisterEvent(CoreEvents::LOCK_UI_CONTROLS, HandlerOf(this, &Self::Lock));
    _events.RegisterEvent(CoreEvents::UNLOCK_UI_CONTROLS, HandlerOf(this, &Self::Unlock));
    Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetRefresh);
    ShowStoredTier();
    Unlock();
}

void BetsicleUIController::SetMessage(const std::string& message) {
    if (messageText) messageText->_text = message;
    if (messageBar) messageBar->Owner().SetActive(true);
    if (paylineWinText) paylineWinText->Owner().SetActive(false);
    if (totalWinText) totalWinText->Owner().SetActive(false);
}

void BetsicleUIController::SetPaylineWinText(const std::string& paylineWin, const std::string& totalWin) {
    SetMessage("");
    for (const auto& [label, text] : {std::pair(paylineWinText, &paylineWin), std::pair(totalWinText, &totalWin)}) {
        if (!label) continue;
        label->_text = *text;
        label->Owner().SetActive(true);
    }
}

void BetsicleUIController::OnPlusButtonPress(Ref<BaseButton>) {
    if (_isLocked) return;
    Game().Service<SoundManager>().PlaySoundEffect(_bundle, "Audio/SFX_bet_increase", {});
    Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetIncrease);
}
void BetsicleUIController::OnMinusButtonPress(Ref<BaseButton>) {
    if (_isLocked) return;
    Game().Service<SoundManager>().PlaySoundEffect(_bundle, "Audio/SFX_bet_decrease", {});
    Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetDecrease);
}
void BetsicleUIController::OnBetMaxButtonPress(Ref<BaseButton>) {
    if (_isLocked) return;
    Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetMax);
    Game().BILogger->LogBetMaxButtonPressed();
}
void BetsicleUIController::OnHelpButtonPress(Ref<BaseButton>) {
    if (!_isInfoLocked) Game().Events->DispatchEvent("ShowPaytable");
}

void BetsicleUIController::Handle_CHANGE_WAGER_COMPLETE(const Value& data) {
    if (!data.Is<BetResponse>() || data.As<BetResponse>()._totalBet < 0) return;
    const int64_t bet = data.As<BetResponse>()._totalBet;
    if (betAmountText) betAmountText->_text = Translated("BET: {0:N0}", bet);
    UpdateStepButtons(bet);
}

void BetsicleUIController::UpdateStepButtons(int64_t bet) {
    const auto& wagers = Game().Service<WagerController>();
    const bool isHighest = bet >= wagers.GetMaxBet()._totalBet;
    const bool canIncrease = bet < wagers.GetHighestAchievedValidBet()._totalBet;
    const bool isLowest = bet <= wagers.GetLowestValidBet()._totalBet;
    _shownBet = bet;
    const auto show = [](const Handle<PopsicleButton>& look, const Handle<BaseButton>& button, bool isUsable,
                         bool isLocked) {
        auto* shown = look ? look.Get() : CastTo<PopsicleButton>(button.Get());
        if (shown) shown->ShowAvailability(isUsable, isLocked);
    };
    show(plusBetButton, plusButton, canIncrease, !canIncrease && !isHighest);
    show(minusBetButton, minusButton, !isLowest, isLowest);
    for (const auto& effect : {betIdleEffectInst, betActiveEffectInst})
        if (effect && isHighest) effect->SetActive(false);
}

void BetsicleUIController::OnWagerChangeLocked(const Value& level) {
    if (!level.Is<int32_t>()) return;
    StopRoutine(_tipRoutine); // otherwise, an earlier call that is still loading would add a second tip
    _tipRoutine = StartRoutine(ShowLevelTip(level.As<int32_t>()));
}

// Shows the tip above the plus button. Activating the tip restarts its animation.
Routine BetsicleUIController::ShowLevelTip(int32_t level) {
    if (!_levelTip) {
        Ref<SceneObject> built;
        co_await BuildSceneObject(Game(), _bundle, "share/DA2/Betsicle_Tooltip", built,
                                  {.parent = PlusButtonObject(), .offset = {0, 60, 0}});
        const SceneObject* text = built ? built->Find("Text") : nullptr;
        if (!text || !text->Get<Label>()) co_return;
        _levelTip = built.Get();
        _levelTipText = text->Get<Label>()->_text;
    }
    _levelTip->SetActive(false);
    _levelTip->Find("Text")->Get<Label>()->_text = Format(_levelTipText, level);
    _levelTip->SetActive(true);
}

void BetsicleUIController::SetLocked(bool isLocked) {
    _isLocked = isLocked;
    if (maskCollider) maskCollider->SetActive(isLocked);
    Game().Events->DispatchEvent(CoreEvents::SPIN_LOCK, isLocked);
    Game().Events->DispatchEvent(CoreEvents::SLIDER_LOCK, isLocked);
}
void BetsicleUIController::Lock() { SetLocked(true); }
void BetsicleUIController::Unlock() { SetLocked(false); }

static void TintHelp(const Handle<BaseButton>& button, Color color) {
    auto* const picture = button ? button->Owner().GetBelow<Graphic>() : nullptr;
    if (picture) picture->Tint = color;
}
void BetsicleUIController::InfoLock() {
    _isInfoLocked = true;
    Game().Events->DispatchEvent(CoreEvents::SPIN_LOCK, true);
    TintHelp(helpButton, cGray);
}
void BetsicleUIController::InfoUnlock() {
    _isInfoLocked = false;
    Unlock();
    TintHelp(helpButton, cWhite);
}

void BetsicleUIController::OnCurrentTierChanged(const Value& tier) {
    if (!tier.Is<BetTierInfo>()) return;
    Game().Stored->SetInt(cLastTier, tier.As<BetTierInfo>()._tierId);
    ShowStoredTier();
}

void BetsicleUIController::ShowStoredTier() {
    if (!Game().Service<BetTierController>().HasBetBoost()) return;
    if (schwingAnimator) schwingAnimator->SetBool("Trigger", true);
    if (tierAnimator) tierAnimator->SetFloat("Blend", static_cast<float>(Game().Stored->GetInt(cLastTier)));
}

} // namespace ZodaDerira2
