#include "slots/controls/MainViewAdapterStrategy.h"

#include "engine/device/Preferences.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/game/StoredValues.h"
#include "slots/model/PlayerProgressManager.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2::Strategies {

void MainViewAdapterStrategy::Describe(DescriptionOf<MainViewAdapterStrategy>& type) {
    using Self = MainViewAdapterStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    type.Property("HasShownBoostDialog", &Self::HasShownBoostDialog, &Self::SetHasShownBoostDialog);
    type.Property("SuppressBoostDialog", &Self::SuppressBoostDialog);
    type.Mark(IgnoredKeys{{"VisibleHUDItems"}});
    QZ_EACH(QZ_STRATEGY_METHOD, Init, CheckCredits, SpendCredits, UpdateChipDisplay, UpdateMainViewHUDItems,
            HideMetaMeters, ShowMetaMeters, LockHud, UnlockHud, InitBetSelection)
    type.Method("ForceChipsToRemoteBalace", &AViewStrategy::Step<&Self::UpdateChipDisplay>, {"words"});
    // Sequences may call these, though there is nothing left to do.
    for (const char* name :
         {"DrainSuppressionQueue", "TriggerInformOfBalancesEvent", "TriggerLevelUpEvent", "TriggerMetaEvents"})
        type.Method(name, &AViewStrategy::Step<&Self::PassOneFrame>, {"words"});
    for (const char* name :
         {"UpdateTopNav", "EnableInput", "DisableInput", "ShowBetSelectionDialog", "ShowDailyChallengesButton",
          "HideDailyChallengesButton", "IncrementSpinCount", "ValidateTags"})
        type.Method(name, &AViewStrategy::Step<&Self::DoNothing>, {"words"});
}

int32_t MainViewAdapterStrategy::HasShownBoostDialog() const { return Game().Stored->GetInt(BoostShownKey()); }
void MainViewAdapterStrategy::SetHasShownBoostDialog(int32_t hasShown) {
    Game().Stored->SetInt(BoostShownKey(), hasShown);
}
bool MainViewAdapterStrategy::SuppressBoostDialog() const { return Game().Stored->GetInt("SuppressBoostDialog") > 0; }

Routine MainViewAdapterStrategy::Send(CoreEvents event) {
    DispatchEvent(event);
    co_await NextFrame();
}

Routine MainViewAdapterStrategy::Init() {
    Game().UpdateChipDisplay(true, false);
    co_await NextFrame();
}

Routine MainViewAdapterStrategy::UpdateChipDisplay() {
    Game().UpdateChipDisplay(true, true);
    co_await NextFrame();
}

// There is nothing to check, since SpendCredits refuses bets that the player can't afford. The first call takes no
// time, the others a frame.
Routine MainViewAdapterStrategy::CheckCredits() {
    if (std::exchange(_hasCheckedCredits, true)) co_await NextFrame();
}

Routine MainViewAdapterStrategy::SpendCredits(Words states) {
    for (const auto& [at, outcome] : {std::pair(0u, "success"), std::pair(1u, "failure")})
        if (states.size() <= at)
            QzLogger::LogError(
                "Slots", "You have not supplied a state for MainViewAdapterStrategy:SpendCredits to Move to on {0}",
                outcome);
    auto& player = Game().Service<PlayerProgressManager>();
    const int64_t bet = GetLong(*Game().Stored, WagerController::cLastBet);
    const int64_t affordable = Game().Service<WagerController>().GetLowestAffordableBet(1)._totalBet;
    const bool canReduceBet = player.HasEnoughCredits(affordable) && bet != affordable;
    const bool hasPaid = player.SpendCredits(bet, canReduceBet);
    if (!hasPaid && IsAutoSpinning(Game())) StopAutoSpins(Game());
    if (!hasPaid) DispatchEvent("UnlockBetsicle"); // so that the bet can be lowered: a lost answer may have locked it
    const std::string state = Word(states, hasPaid ? 0 : 1);
    if (!state.empty()) DispatchEvent(CoreEvents::CHANGE_STATE, state);
    co_await NextFrame();
}

// The player isn't asked for a bet at the start, so there is nothing to wait for once the tiers are announced.
Routine MainViewAdapterStrategy::InitBetSelection() {
    DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS);
    Values().Set("lastGameWithBetSelectionDialog", Game().Name); // for scripts
    DispatchEvent("OnBetSelectionDone");
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
