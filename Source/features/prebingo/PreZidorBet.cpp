// The part of PreZidorDataProvider that handles the bet: its buttons, rewards and jackpots.
#include "core/localization/Translated.h"
#include "features/ModelParam.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "game/adventures/AdventureContexts.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

// Returns the last bet that the player chose in this casino or, if there is none, the bet suggested by the casino. If
// neither exists or the bet is locked, returns the highest unlocked bet, or the lowest bet during the tutorial.
int32_t PreZidorDataProvider::InitialBet() const {
    int32_t initial = _preferences->GetInt(BetPreference(), -1);
    const auto& suggested = _adventurePoint->Proto()->DefaultBetLevel;
    if (initial < 0 && suggested) initial = suggested->Evaluate(New<AdventurePointContext>(_adventurePoint)) - 1;
    if (initial >= 0 && initial <= HighestBet()) return initial;
    return HasFinishedTutorial() ? HighestBet() : 0;
}

void PreZidorDataProvider::SetBet(int32_t betLevel, const char* sound) {
    if (betLevel >= 0 && betLevel <= HighestBet())
        BetLevel->Set(betLevel);
    else
        sound = "Play_ui_cant_do";
    _audio->PostEvent(sound);
    _preferences->SetInt(BetPreference(), BetLevel->Value());
}

void PreZidorDataProvider::OnIncreaseBet(const std::string&, const Value&) {
    const int32_t higher = BetLevel->Value() + 1;
    SetBet(higher, higher == HighestBet() ? "Play_ui_bet_max" : "Play_ui_button_bet_increase");
}
void PreZidorDataProvider::OnDecreaseBet(const std::string&, const Value&) {
    SetBet(BetLevel->Value() - 1, "Play_ui_button_bet_decrease");
}
void PreZidorDataProvider::OnSetMaxBet(const std::string&, const Value&) { SetBet(HighestBet(), "Play_ui_bet_max"); }

void PreZidorDataProvider::OnEditBet(const std::string&, const Value&) {
    FoldoutOutAnimation->Set(true);
    FoldoutInAnimation->Set(false);
    ShowOpenBetElements->Set(true);
}
void PreZidorDataProvider::OnFinishBet(const std::string&, const Value&) {
    FoldoutOutAnimation->Set(false);
    FoldoutInAnimation->Set(true);
    ShowOpenBetElements->Set(false);
}

void PreZidorDataProvider::ShowBet() {
    const auto costs = GetBetOnCards(1);
    BetString->Set(Translated("Bet Per Card: {0:N0}", costs.empty() ? 0 : costs.front().Amount));
    RewardString->Set(CurrentBet()->Description);
    IsMaxBet->Set(_room->BetLevels.back().Proto() == CurrentBet());
    ShowMaxBetTooltip->Set(false);
    CurrentBetLevelInfo->Set(CurrentBet(), _room, Player());
    Trigger("update_bet_bar_modifier", BetLevel->Value());
    UpdateJackpots();
}

std::string PreZidorDataProvider::NextBetRequirement() const {
    for (const auto& level : _room->BetLevels)
        if (!std::ranges::count(_unlockedBetLevels, level.Proto()))
            return FirstVisibleMessage(
                level->UnlockRequirement->GenerateReport(New<ZidorBetLevelUnlockContext>(_room, Player())));
    return "";
}

void PreZidorDataProvider::UpdateJackpots() {
    JackpotEnabled->Set(false);
    for (const auto& jackpot : CurrentBet()->Jackpots) {
        const auto amount = JackpotAmountOf(*jackpot, Player());
        if (!amount) continue;
        _jackpotAmount = *amount;
        JackpotAmount->Set(Format(DeviceCulture(), "{0:N0}", *amount));
        JackpotPattern->SetPattern(jackpot->JackpotPattern.Proto());
        JackpotEnabled->Set(true);
        return;
    }
}

void PreZidorDataProvider::OnBetLevelChanged(ModelBase&, const std::string&) {
    for (const auto* animation : {&PlayMaxBetAnimation, &PlayJackpotAnimation_NonMaxBet, &PlayJackpotAnimation_MaxBet,
                                  &PlayJackpotAnimation_Marquee})
        (*animation)->Set(false);
    CardSelection->SetBetLevel(CurrentBet());
    Trigger("bet_level_changed", CurrentBet());
    ShowBet();
    UpdateInteractivity();

    const bool hasJackpot = JackpotEnabled->Value(), isMaxBet = IsMaxBet->Value();
    PlayMaxBetAnimation->Set(isMaxBet);
    PlayJackpotAnimation_NonMaxBet->Set(hasJackpot && !isMaxBet);
    PlayJackpotAnimation_MaxBet->Set(hasJackpot && isMaxBet);
    PlayJackpotAnimation_Marquee->Set(hasJackpot && isMaxBet);
    Trigger("trigger_gift_box_animation");
    if (hasJackpot) _audio->PostEvent("Play_ui_jackpot_enabled");
    _lastBetChange = _clock->Elapsed();
    if (ShouldShowMaxBetTooltip()) DeferredClient::ForgetTask(ShowMaxBetTooltipWhenIdle());
}

// Waits briefly, because the animations can't play before the dialog exists.
Task<> PreZidorDataProvider::AnimateInitialBet() {
    co_await _sequencer->ScaledDelay(100);
    Trigger("update_bet_bar_modifier", BetLevel->Value());
    _audio->PostEvent("Play_ui_jackpot_enabled");
    PlayJackpotAnimation_MaxBet->Set(JackpotEnabled->Value());
}

// Adds bet levels that were unlocked in the meantime. Keeps the player's bet or, if it no longer exists, the bet at the
// same index.
void PreZidorDataProvider::ShowBetLevelUnlock() {
    const int32_t bet = CurrentBet()->ProtoID();
    _unlockedBetLevels = _adventurePoint->GetUnlockedBetLevels(_room);
    const auto found = std::ranges::find(_unlockedBetLevels, bet, &ProtoZidorBetLevel::ProtoID);
    BetLevel->Set(found == _unlockedBetLevels.end() ? std::min(BetLevel->Value(), HighestBet())
                                                    : static_cast<int32_t>(found - _unlockedBetLevels.begin()));
    UpdateInteractivity();
}

void PreZidorDataProvider::OnShowBetRewardTapTip(const std::string&, const Value& param) {
    const auto reward = ModelParam<BetBarRewardModel>(param);
    const auto panels = _panels.Lock();
    if (!reward || !panels) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = reward->FriendlyName->Value();
    tip->Message = reward->FriendlyDescription->Value();
    panels->ActivateTapTip(tip->Title, tip);
}

// Returns whether to show the tooltip after the bet has changed. The tooltip is shown at most once per dialog, and only
// before the player's first round in this casino.
bool PreZidorDataProvider::ShouldShowMaxBetTooltip() const {
    return !_hasMaxBetTooltip && _adventurePoint->CompletionCount() == 0;
}

Task<> PreZidorDataProvider::ShowMaxBetTooltipWhenIdle() {
    const TimeSpan delay = TimeSpan::FromSeconds(Misc().PreZidorRoomJackpotTooltipDelay);
    if (!HasFinishedTutorial() || IsMaxBet->Value()) co_return;
    _hasMaxBetTooltip = true;
    for (TimeSpan left = delay; left > TimeSpan::Zero; left = delay - (_clock->Elapsed() - _lastBetChange))
        co_await _sequencer->ScaledDelay(left);
    ShowMaxBetTooltip->Set(BetLevel->Value() < HighestBet());
}

} // namespace Brackwen::Client
