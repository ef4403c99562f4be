#pragma once
// Spins that start automatically, one after another. "AutoSpinsRemaining" is the number of spins left. It is negative
// after the spins have been stopped; the current spin still runs to its end.
//
//     if (IsAutoSpinning(game)) StopAutoSpins(game);            // the host program may do this, too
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
    void processLocks() {} // does nothing, because all buttons are available at every level
    void SetEnabled(bool isEnabled);
    void StartAutoSpins(size_t buttonIndex);

    std::vector<Handle<UIElementButtonStrategy>> AutoSpinButtons;
    std::vector<MetaInfoUnlock> AutoSpinUnlocks; // the number of spins that each button starts
};

} // namespace Strategies
} // namespace ZodaDerira2
