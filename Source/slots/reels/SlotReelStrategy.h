#pragma once
// A reel: its symbols from top to bottom, and the ReelSpinStrategy that moves them. Some symbols are in the visible
// window, the others above and below it.
//
//     "Reel0": {"Type": "SlotReelStrategy", "Strategies": {"ReelSpinStrategy": "ReelSpin0",
//               "SlotSymbolStrategies": ["Symbol0_0", "Symbol0_1", "Symbol0_2", "Symbol0_3", "Symbol0_4"]}}
//
//     Reel0:GetSlotSymbol(0):ShowHighlight()             -- in scripts: the first row; -1 is the symbol above the window
//     for i = 0, Reel0:VisibleSymbols().Count - 1 do … end
//
//     reel.GetSlotSymbol(0)->ShowHighlight();            // the same
//     reel.SymbolCount("BONUS")                          // in the window; 0 until the outcome is known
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
    void DisplaySymbols(const Words& symbolNames); // shows these symbols in the window
    void DisplaySubSymbols(bool showInPaddingSymbols);
    void Reset(); // restores the configured order of the symbols

    Routine StartSpin();
    // `onComplete` is called even if the spin or a sub-strategy fails.
    Routine StopSpin(ReelOutcome outcome, ReelCallback onComplete, ReelCallback onSound);
    bool IsReelStopped() const { return ReelSpinStrategy->IsReelStopped(); }

    void PositionForIntro() { ReelSpinStrategy->PositionForIntro(); }
    Routine PlayIntro() { return ReelSpinStrategy->PlayIntro(); }
    Routine PlayOutro() { return ReelSpinStrategy->PlayOutro(); }
    Routine Fade(Words words); // see SlotSymbolStrategy

    SlotSymbolStrategy* GetSlotSymbol(int32_t row) const; // null if there is no such row
    int32_t VisibleRows() const { return ClampCount(OutcomeSymbolsCount); }
    std::pair<int32_t, int32_t> PaddingsOf(const ReelOutcome& outcome) const; // symbols above and below the window
    std::vector<SlotSymbolStrategy*> VisibleSymbols() const;
    std::vector<SlotSymbolStrategy*> NotVisibleSymbols() const;
    bool Contains(std::string_view symbolName) const { return SymbolCount(symbolName) > 0; }
    int32_t SymbolCount(std::string_view symbolName) const;

    std::vector<Handle<SlotSymbolStrategy>> SlotSymbolStrategies;
    std::vector<Handle<ASlotReelSubStrategy>> SlotReelSubStrategies;
    Handle<Strategies::ReelSpinStrategy> ReelSpinStrategy;
    bool NormalizeSymbolsInSlotReel = false; // ignores the scale of the symbols' templates
    int32_t ReelIndex = 0;                   // index in the reel set
    int32_t StopSpinReelOrderIndex = 0;      // index in the stop order of the current spin
    int32_t OutcomeSymbolsCount = 0;         // number of rows in the window
    int32_t BeforeOutcomeSymbolsCount = 0, AfterOutcomeSymbolsCount = 0;
    std::vector<int32_t> ReelBySymbolIndex; // symbols in the window; empty until the outcome is known
    Vec3 CenterPosition;                    // middle of the window in world coordinates
    bool ReelStopSoundTriggered = false;    // true if the current stop has a special sound

private:
    void UpdateOutcomesSymbolsCount(const Words& words); // the numbers of symbols above, in and below the window
    Routine StopAndNotify(ReelOutcome outcome, ReelCallback onSound);
    Routine RunSubStrategies(Routine (ASlotReelSubStrategy::*routine)());

    std::vector<Handle<SlotSymbolStrategy>> _initialOrder; // empty until Init() is called
};

} // namespace ZodaDerira2::Strategies
