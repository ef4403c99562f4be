#pragma once
// Shows the wins of a spin in the message bars: first the total, and then each win while it is presented.
//
//     "Say": {"Type": "WinMessageStrategy", "Strategies": {"MessageBarStrategies": ["Bar"]}}
//     "Wins": {"Strategies": {"SubStrategies": ["Say", …]}}
#include "slots/controls/bets/MessageBarStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

class WinMessageStrategy : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<WinMessageStrategy>& type);
    WinMessageStrategy() { BonusSymbolName = "Bonus"; }

    Routine ShowOutcomes() override;
    Routine CyclePaylineOutcome(PaylineWin win) override;
    Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy win) override;
    Routine CycleWaysWinOutcome(SingleWaysModelStrategy win) override;

protected:
    Handle<MultiSlotsReelSetUtilityStrategy> _playfields; // null if there is only one playfield

private:
    int64_t LineNumber(int64_t line) const; // the line's number on its playfield, counted from 1
    int64_t Total() const { return Values().GetAsLong("TotalPayout"); }

    std::vector<Handle<MessageBarStrategy>> MessageBarStrategies;
};

// For machines with several playfields. Each playfield numbers its lines separately.
class MultiSlotsWinMessageStrategy final : public WinMessageStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsWinMessageStrategy>& type);
    Routine Init(SlotReels reels, float resolveSpeed, float waitTime) override;
};

} // namespace ZodaDerira2::Strategies
