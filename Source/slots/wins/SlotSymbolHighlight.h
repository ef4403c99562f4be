#pragma once
// Highlights winning symbols on the reels. The symbols of a payline light up one after another, those of other wins all
// at the same time. Symbol sub-strategies, such as those in symbols/SymbolBlink.h, define what a highlight looks like.
//
//     "Light": {"Type": "SlotSymbolHighlight", "MetaData": {"EvalType": "Wait", "BonusSymbolName": "BONUS"}}
//
// SlotSymbolHighlight is a sub-strategy of WinCyclerStrategy. For each winning symbol on a payline, it sends
// SYMBOL_PAYLINE_ACTIVE and later SYMBOL_PAYLINE_INACTIVE, with the reel and row of the symbol.
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolHighlight : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<SlotSymbolHighlight>& type);

    Routine Init(SlotReels reels, float resolveSpeed, float waitTime) override;
    Routine CyclePaylineOutcome(PaylineWin win) override { return Play(HighlightPaylineSymbols(win)); }
    Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy win) override {
        return Play(HighlightSymbols(PlacesOf(win)));
    }
    Routine CycleWaysWinOutcome(SingleWaysModelStrategy win) override { return Play(HighlightSymbols(PlacesOf(win))); }
    Routine HighlightSymbols(std::vector<ReelRow> places) override;
    Routine EndCycleOutcomes() override;
    Routine ShowBonusHighlight() override; // the highlight stays until HideBonusHighlight is called
    Routine HideBonusHighlight() override;
    Routine CleanUp() override;

protected:
    virtual Routine HighlightPaylineSymbols(PaylineWin win) { return HighlightLine(win, true); }
    Routine HighlightLine(PaylineWin win, bool sendsEvents);
    virtual SlotSymbolStrategy* SymbolToLight(const ReelRow& place) const { return SymbolAt(place); }
    virtual std::vector<SlotSymbolStrategy*> FindBonusSymbols() const;

    void StopHighlightingSymbols();

    Paylines _paylines;
    RoutineId _running;

private:
    Routine Play(Routine highlight); // returns when `highlight` ends or is stopped
    void Light(SlotSymbolStrategy& symbol);
    Routine StopAndCallOnAllSymbols(void (SlotSymbolStrategy::*method)());

    std::vector<int32_t> BonusTriggerReelIndexOrder; // the reel of each bonus symbol to highlight; all if empty
    std::vector<Handle<SlotSymbolStrategy>> _lit;
};

// Highlights winning symbols on machines with several playfields. It sends no events for them.
class MultiSlotsSlotSymbolHighlight final : public SlotSymbolHighlight {
public:
    static void Describe(DescriptionOf<MultiSlotsSlotSymbolHighlight>& type);
    Routine Init(SlotReels reels, float resolveSpeed, float waitTime) override;

protected:
    Routine HighlightPaylineSymbols(PaylineWin win) override { return HighlightLine(win, false); }
    std::vector<SlotSymbolStrategy*> FindBonusSymbols() const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    // Full or partial names of bonus symbols. A symbol counts once for each entry that its name contains. If the list
    // is empty, BonusSymbolName is used.
    Words BonusSymbolNames;
    int32_t MinimumBonusSymbolTriggerCount = 3; // playfields with fewer bonus symbols don't highlight them
};

// Highlights the overlay's symbols on a winning payline. It sends no events, and ignores other wins.
class SlotSymbolHighlightOverlay final : public SlotSymbolHighlight {
public:
    static void Describe(DescriptionOf<SlotSymbolHighlightOverlay>& type);
    Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy) override { co_await NextFrame(); }
    Routine CycleWaysWinOutcome(SingleWaysModelStrategy) override { co_await NextFrame(); }
    Routine HighlightSymbols(std::vector<ReelRow>) override { co_await NextFrame(); }
    Routine EndCycleOutcomes() override;                 // ends only the overlay's highlights
    Routine CleanUp() override { co_await NextFrame(); } // leaves the reels' symbols alone

protected:
    Routine HighlightPaylineSymbols(PaylineWin win) override { return HighlightLine(win, false); }
    SlotSymbolStrategy* SymbolToLight(const ReelRow& place) const override;

private:
    Handle<OverlayControllerStrategy> OverlayController;
};

} // namespace ZodaDerira2::Strategies
