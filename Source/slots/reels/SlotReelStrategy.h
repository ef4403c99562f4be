#pragma once
// One reel: its symbols from top to bottom, and the ReelSpinStrategy that moves them. Some symbols are in the window,
// the others above and below it.
//
//     "Reel0": {"Type": "SlotReelStrategy", "Strategies": {"ReelSpinStrategy": "ReelSpin0",
//               "SlotSymbolStrategies": ["Symbol0_0", "Symbol0_1", "Symbol0_2", "Symbol0_3", "Symbol0_4"]}}
//
//     Reel0:GetSlotSymbol(0):ShowHighlight()             -- in scripts: the first row; -1 is the symbol above the window
//     for i = 0, Reel0:VisibleSymbols().Count - 1 do … end
//
//     reel.GetSlotSymbol(0)->ShowHighlight();            // the same
//     reel.SymbolCount("BONUS")                          // in the window, once the reel knows where it stops
#include "slots/reels/ASlotReelSubStrategy.h"
#include "slots/reels/ReelSpinStrategy.h"
#include "slots/strategies/IgnoringStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy : public IgnoringStrategy {
public:
    static void Describe(DescriptionOf<SlotReelStrategy>& type);

    // Only the first call has an effect.
    virtual void Init(int32_t reelIndex, const ReelOutcome& outcome, const std::vector<int32_t>& reelStrip);
    void DisplayOutcome(const ReelOutcome& outcome);
    void DisplayOutcome(const std::vector<int32_t>& rows, const std::vector<int32_t>& before,
                        const std::vector<int32_t>& after) { // for scripts
        DisplayOutcome({rows, before, after});
    }
    void DisplaySymbols(const Words& symbolNames); // in the window
    void DisplaySubSymbols(bool showInPaddingSymbols);
    void Reset(); // puts the symbols back in the order of the configuration

    Routine StartSpin();
    // `onComplete` is called in any case, even if a strategy that takes part has failed.
    Routine StopSpin(ReelOutcome outcome, ReelCallback onComplete, ReelCallback onSound);
    bool IsReelStopped() const { return ReelSpinStrategy->IsReelStopped(); }

    void PositionForIntro() { ReelSpinStrategy->PositionForIntro(); }
    Routine PlayIntro() { return ReelSpinStrategy->PlayIntro(); }
    Routine PlayOutro() { return ReelSpinStrategy->PlayOutro(); }
    Routine Fade(Words words); // see SlotSymbolStrategy

    SlotSymbolStrategy* GetSlotSymbol(int32_t row) const; // null if there is none
    int32_t VisibleRows() const { return CountOf(OutcomeSymbolsCount); }
    std::pair<int32_t, int32_t> PaddingsOf(const ReelOutcome& outcome) const; // symbols above the window, and below it
    std::vector<SlotSymbolStrategy*> VisibleSymbols() const;
    std::vector<SlotSymbolStrategy*> NotVisibleSymbols() const;
    bool Contains(std::string_view symbolName) const { return SymbolCount(symbolName) > 0; }
    int32_t SymbolCount(std::string_view symbolName) const;

    std::vector<Handle<SlotSymbolStrategy>> SlotSymbolStrategies;
    std::vector<Handle<ASlotReelSubStrategy>> SlotReelSubStrategies;
    Handle<Strategies::ReelSpinStrategy> ReelSpinStrategy;
    bool NormalizeSymbolsInSlotReel = false; // ignores the scale that symbols have in their template
    int32_t ReelIndex = 0;                   // in its reel set
    int32_t StopSpinReelOrderIndex = 0;      // in the order in which they stop this time
    int32_t OutcomeSymbolsCount = 0;         // rows of the window
    int32_t BeforeOutcomeSymbolsCount = 0, AfterOutcomeSymbolsCount = 0;
    std::vector<int32_t> ReelBySymbolIndex; // the symbols in the window; empty while they are unknown
    Vec3 CenterPosition;                    // in the world: the middle of the window
    bool ReelStopSoundTriggered = false;    // it has a sound of its own for this stop

private:
    void UpdateOutcomesSymbolsCount(const Words& words); // the numbers of symbols above the window, in it, and below it
    Routine Land(ReelOutcome outcome, ReelCallback onSound);
    Routine Each(Routine (ASlotReelSubStrategy::*moment)());

    std::vector<Handle<SlotSymbolStrategy>> _initialOrder; // empty until Init
};

} // namespace ZodaDerira2::Strategies
