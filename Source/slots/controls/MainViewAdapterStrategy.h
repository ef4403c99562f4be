#pragma once
// Lets sequences pay for spins and communicate with the host program.
//
//     "wait Main SpendCredits OnPaid OnTooDear"        pays for a spin, then sends CHANGE_STATE with one of these events
//     "wait Main UpdateChipDisplay"                    refreshes the player's chip balance
//     "wait Main InitBetSelection"                     announces the bet tiers, then sends "OnBetSelectionDone"
//     if Main.HasShownBoostDialog == 0 and not Main.SuppressBoostDialog then Main.HasShownBoostDialog = 1 … end
//                                                      -- in scripts; HasShownBoostDialog is stored per machine
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class MainViewAdapterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MainViewAdapterStrategy>& type);

private:
    Routine Init();
    Routine CheckCredits();
    Routine SpendCredits(Words states);
    Routine UpdateChipDisplay();
    void UpdateMainViewHUDItems() { Game().UpdateChipDisplay(true, false); }
    void HideMetaMeters() { Game().HideMetaMeters.Invoke(); } // the host program's meters
    void ShowMetaMeters() { Game().ShowMetaMeters.Invoke(); }
    Routine LockHud() { return Send(CoreEvents::LOCK_UI_CONTROLS); }
    Routine UnlockHud() { return Send(CoreEvents::UNLOCK_UI_CONTROLS); }
    Routine InitBetSelection();

    int32_t HasShownBoostDialog() const;
    void SetHasShownBoostDialog(int32_t hasShown);
    bool SuppressBoostDialog() const;
    std::string BoostShownKey() const { return Game().Name + "_boostShown"; }

    Routine Send(CoreEvents event);
    Routine WaitOneFrame() { co_await NextFrame(); }
    void DoNothing() {}

    bool _hasCheckedCredits = false;
};

} // namespace ZodaDerira2::Strategies
