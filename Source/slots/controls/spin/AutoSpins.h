#pragma once
// Spins that follow each other without a press: "AutoSpinsRemaining" says how many are left, and is negative once they
// have been stopped. The current spin is still shown to its end.
//
//     if (IsAutoSpinning(game)) StopAutoSpins(game);            // for the program around the machine, too
//
//     "Counts": {"Type": "AutoSpinButtonStrategy", "Strategies": {"AutoSpinButtons": ["Ten", "Fifty"]},
//                "MetaData": {"AutoSpinUnlocks": [{"value": 10}, {"value": 50}]}}
//     "wait Counts Init", "call Counts Unlock"
#include "slots/controls/elements/UIElementButtonStrategy.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2 {

bool IsAutoSpinning(const SlotGame& game);
void StopAutoSpins(SlotGame& game);

namespace Strategies {

class AutoSpinButtonStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AutoSpinButtonStrategy>& type);

private:
    Routine Init(); // the buttons ignore touches until they are unlocked
    void Lock() { SetEnabled(false); }
    void Unlock() { SetEnabled(true); }
    void processLocks() {} // sequences may call it, but all counts are available at every level
    void SetEnabled(bool isEnabled);
    void Begin(size_t button);

    std::vector<Handle<UIElementButtonStrategy>> AutoSpinButtons;
    std::vector<MetaInfoUnlock> AutoSpinUnlocks; // the count of each button
};

} // namespace Strategies
} // namespace ZodaDerira2
