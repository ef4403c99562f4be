#pragma once
// The base class of strategies that present the wins of a spin, for example with lines, highlighted symbols or
// messages. The win cycler (WinCyclerStrategy.h) calls their routines for one win after another.
//
//     class WinBell final : public AWinCyclerSubStrategy {
//     public:
//         static void Describe(DescriptionOf<WinBell>& type);
//         Routine CyclePaylineOutcome(PaylineWin win) override;
//     };
//     "Bell": {"Type": "WinBell", "MetaData": {"EvalType": "Wait"}}         // later sub-strategies wait for Bell
#include "slots/reels/SlotReelStrategy.h"
#include "slots/wins/Paylines.h"

namespace ZodaDerira2::Strategies {

using SlotReels = std::vector<Handle<SlotReelStrategy>>;
SlotSymbolStrategy* FindSymbol(const SlotReels& reels, const ReelRow& place); // null if there is no such symbol

class AWinCyclerSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AWinCyclerSubStrategy>& type);

    virtual Routine Init(SlotReels reels, float resolveSpeed, float waitTime);
    virtual Routine ShowOutcomes() { co_await NextFrame(); } // also called if nothing was won
    virtual Routine HideOutcomes() { co_await NextFrame(); }
    virtual Routine HighlightSymbols(std::vector<ReelRow>) { co_await NextFrame(); } // the symbols of all wins
    virtual Routine CyclePaylineOutcome(PaylineWin) { co_await NextFrame(); }
    virtual Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy) { co_await NextFrame(); }
    virtual Routine CycleWaysWinOutcome(SingleWaysModelStrategy) { co_await NextFrame(); }
    virtual Routine EndCycleOutcomes() { co_await NextFrame(); } // the routines above may still be running
    virtual Routine ShowBonusHighlight() { co_await NextFrame(); }
    virtual Routine HideBonusHighlight() { co_await NextFrame(); }
    virtual Routine CleanUp() { co_await NextFrame(); } // only called by sequences

    void SetWaitTime(const Words& words) { WaitTime = Word(words, 0, WaitTime); }
    void SetBonusSymbolName(const Words& words) { BonusSymbolName = Word(words, 0, BonusSymbolName); }

    bool IsWaitedFor() const { return EvalType == "Wait" || EvalType == "wait"; }
    SlotSymbolStrategy* SymbolAt(const ReelRow& place) const { return FindSymbol(SlotReelStrategies, place); }

    SlotReels SlotReelStrategies;
    std::string EvalType;
    float ResolveSpeed = 0, WaitTime = 0; // seconds to build up a win, and to keep it visible
    std::string BonusSymbolName;          // full or partial name of the bonus symbol
};

// Sends an event that starts an animation if any paylines have won.
class WinAnimationSubStrategy final : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<WinAnimationSubStrategy>& type);
    Routine ShowOutcomes() override;

private:
    std::string PaylineModelName = "PaylineModelStrategy";
    std::string FreespinTriggerName = "FreeSpinState";
    std::string FreespinAnimName, MPFAnimName; // events sent with and without the trigger; both are required
};

} // namespace ZodaDerira2::Strategies
