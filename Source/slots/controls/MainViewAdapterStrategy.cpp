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
    type.Method("ForceChipsToRemoteBalace", &AViewStrategy::CallWithWords<&Self::UpdateChipDisplay>, {"words"});
    // Placeholders that sequences may call. They only wait for a frame or do nothing.
    for (const char* name :
         {"DrainSuppressionQueue", "TriggerInformOfBalancesEvent", "TriggerLevelUpEvent", "TriggerMetaEvents"})
        type.Method(name, &AViewStrategy::CallWithWords<&Self::WaitOneFrame>, {"words"});
    for (const char* name :
         {"UpdateTopNav", "EnableInput", "DisableInput", "ShowBetSelectionDialog", "ShowDailyChallengesButton",
          "HideDailyChallengesButton", "IncrementSpinCount", "ValidateTags"})
        type.Method(name, &AViewStrategy::CallWithWords<&Self::DoNothing>, {"words"});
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

// There is nothing to check, because SpendCredits() refuses bets that the player can't afford. The first call returns
// immediately; later calls take one frame.
Routine MainViewAdapterStrategy::CheckCredits() {
    if (std::exchange(_hasCheckedCredits, true)) co_await NextFrame();
}

Routine MainViewAdapterStrategy::SpendCredits(Words states) {
    for (const auto& [index, outcome] : {std::pair(0u, "success"), std::pair(1u, "failure")})
        if (states.size() <= index)
            QzLogger::LogError(
                "Slots", "You have not supplied a state for MainViewAdapterStrategy:SpendCredits to Move to on {0}",
                outcome);
    auto& player = Game().Service<PlayerProgressManager>();
    const int64_t bet = GetLong(*Game().Stored, WagerController::cLastBet);
    const int64_t affordable = Game().Service<WagerController>().GetLowestAffordableBet(1)._totalBet;
    const bool canReduceBet = player.HasEnoughCredits(affordable) && bet != affordable;
    const bool hasPaid = player.SpendCredits(bet, canReduceBet);
    if (!hasPaid && IsAutoSpinning(Game())) StopAutoSpins(Game());
    // Lets the player lower the bet. The bet control may still be locked if a response was lost.
    if (!hasPaid) DispatchEvent("UnlockBetsicle");
    const std::string state = Word(states, hasPaid ? 0 : 1);
    if (!state.empty()) DispatchEvent(CoreEvents::CHANGE_STATE, state);
    co_await NextFrame();
}

// There is no dialog for the initial bet, so the selection is complete as soon as the tiers have been announced.
Routine MainViewAdapterStrategy::InitBetSelection() {
    DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS);
    Values().Set("lastGameWithBetSelectionDialog", Game().Name); // read by scripts
    DispatchEvent("OnBetSelectionDone");
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
