#pragma once
// Lets sequences pay for spins, and talk to the program around the machine.
//
//     "wait Main SpendCredits OnPaid OnTooDear"        pays for a spin, then sends CHANGE_STATE with one of these events
//     "wait Main UpdateChipDisplay"                    reads the player's chips again
//     "wait Main InitBetSelection"                     announces the bet tiers, then "OnBetSelectionDone"
//     if Main.HasShownBoostDialog == 0 and not Main.SuppressBoostDialog then Main.HasShownBoostDialog = 1 … end
//                                                      -- in scripts; HasShownBoostDialog is stored for each machine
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
    void HideMetaMeters() { Game().HideMetaMeters.Invoke(); } // those of the program around the machine
    void ShowMetaMeters() { Game().ShowMetaMeters.Invoke(); }
    Routine LockHud() { return Send(CoreEvents::LOCK_UI_CONTROLS); }
    Routine UnlockHud() { return Send(CoreEvents::UNLOCK_UI_CONTROLS); }
    Routine InitBetSelection();

    int32_t HasShownBoostDialog() const;
    void SetHasShownBoostDialog(int32_t hasShown);
    bool SuppressBoostDialog() const;
    std::string BoostShownKey() const { return Game().Name + "_boostShown"; }

    Routine Send(CoreEvents event);
    Routine PassOneFrame() { co_await NextFrame(); }
    void DoNothing() {}

    bool _hasCheckedCredits = false;
};

} // namespace ZodaDerira2::Strategies
