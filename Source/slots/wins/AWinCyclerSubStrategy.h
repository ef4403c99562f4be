#pragma once
// The base class of strategies that show the wins of a spin, each in its own way: lines, lit symbols, a message. The
// win cycler (WinCyclerStrategy.h) calls their routines for one win after another.
//
//     class WinBell final : public AWinCyclerSubStrategy {
//     public:
//         static void Describe(DescriptionOf<WinBell>& type);
//         Routine CyclePaylineOutcome(PaylineWin win) override;
//     };
//     "Bell": {"Type": "WinBell", "MetaData": {"EvalType": "Wait"}}         // the next ones wait for its routines
#include "slots/reels/SlotReelStrategy.h"
#include "slots/wins/Paylines.h"

namespace ZodaDerira2::Strategies {

using SlotReels = std::vector<Handle<SlotReelStrategy>>;
SlotSymbolStrategy* FindSymbol(const SlotReels& reels, const ReelRow& place); // null if there is none

class AWinCyclerSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AWinCyclerSubStrategy>& type);

    virtual Routine Init(SlotReels reels, float resolveSpeed, float waitTime);
    virtual Routine ShowOutcomes() { co_await NextFrame(); } // also without a win
    virtual Routine HideOutcomes() { co_await NextFrame(); }
    virtual Routine HighlightSymbols(std::vector<ReelRow>) { co_await NextFrame(); } // for all wins at the same time
    virtual Routine CyclePaylineOutcome(PaylineWin) { co_await NextFrame(); }
    virtual Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy) { co_await NextFrame(); }
    virtual Routine CycleWaysWinOutcome(SingleWaysModelStrategy) { co_await NextFrame(); }
    virtual Routine EndCycleOutcomes() { co_await NextFrame(); } // one of the above may still run
    virtual Routine ShowBonusHighlight() { co_await NextFrame(); }
    virtual Routine HideBonusHighlight() { co_await NextFrame(); }
    virtual Routine CleanUp() { co_await NextFrame(); } // only sequences call it

    void SetWaitTime(const Words& words) { WaitTime = Word(words, 0, WaitTime); }
    void SetBonusSymbolName(const Words& words) { BonusSymbolName = Word(words, 0, BonusSymbolName); }

    bool IsWaitedFor() const { return EvalType == "Wait" || EvalType == "wait"; }
    SlotSymbolStrategy* SymbolAt(const ReelRow& place) const { return FindSymbol(SlotReelStrategies, place); }

    SlotReels SlotReelStrategies;
    std::string EvalType;
    float ResolveSpeed = 0, WaitTime = 0; // seconds in which a win builds up, and for which it then stays
    std::string BonusSymbolName;          // may be a part of the name
};

// Sends an event that starts an animation when there are lines to show.
class WinAnimationSubStrategy final : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<WinAnimationSubStrategy>& type);
    Routine ShowOutcomes() override;

private:
    std::string PaylineModelName = "PaylineModelStrategy";
    std::string FreespinTriggerName = "FreeSpinState";
    std::string FreespinAnimName, MPFAnimName; // the events with and without that trigger; both must be set
};

} // namespace ZodaDerira2::Strategies
