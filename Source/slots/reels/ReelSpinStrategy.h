#pragma once
// Moves the symbols of one reel: winds the reel up, spins it one symbol at a time, and stops it on an outcome.
//
//     "ReelSpin0": {"Type": "ReelSpinStrategy", "Strategies": {"ConfigurationData": "Spin"}}
//
//     StartRoutine(spin.StartSpin());
//     co_await spin.StopSpin({.rows = {4, 0, 7}, .before = {1}, .after = {2}}, [](SlotReelStrategy& reel) { … });
//
// Symbols that leave the reel at one end are reused at the other end, so the reel's list of symbols always goes from
// top to bottom. When the reel stops, the padding below the window enters first, then the rows from bottom to top, and
// finally the padding above the window. Other strategies can take part in the spin (see AReelSpinSubStrategy.h).
#include "slots/reels/AReelSpinSubStrategy.h"
#include "slots/reels/ReelSpinConfiguration.h"
#include "slots/reels/TallSymbols.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy;
using ReelCallback = std::function<void(SlotReelStrategy& reel)>;

// Additional sub-strategies that several reels can share.
class AdditionalReelSpinSubStrategiesStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AdditionalReelSpinSubStrategiesStrategy>& type);
    std::vector<Handle<AReelSpinSubStrategy>> AdditionalSubStrategies;
};

class ReelSpinStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ReelSpinStrategy>& type);
    void Created() override { On(CoreEvents::UNLOAD_VIEW_ASSETS, &ReelSpinStrategy::Handle_UNLOAD_VIEW_ASSETS); }
    void Disabled() override;
    void Destroyed() override { _isTurning = false; } // lets a waiting StopSpin() continue

    void Init(SlotReelStrategy& reel, const std::vector<int32_t>& reelStrip);
    void SetReelStrip(const std::vector<int32_t>& reelStrip); // continues at a random index of the strip

    virtual Routine StartSpin(); // ends when the reel has reached full speed
    // Ends when the reel has stopped. `onSound` is called when the stop sound should be played.
    virtual Routine StopSpin(ReelOutcome outcome, ReelCallback onSound);
    void DisplayOutcome(const ReelOutcome& outcome); // shows the outcome without a spin
    bool IsReelStopped() const noexcept { return _isStopped; }

    void PositionForIntro(); // moves the reel up by its own height
    Routine PlayIntro();     // moves the reel down into place
    Routine PlayOutro();     // moves the reel down by its own height
    Routine Nudge();         // moves a stopped reel by the reply's nudge
    void ToggleSpinDirection() { SpinBackwards = !SpinBackwards; }

    Handle<SlotReelStrategy> Reel;
    Handle<ReelSpinConfiguration> ConfigurationData;
    std::vector<Handle<AReelSpinSubStrategy>> SubStrategies;
    Handle<AdditionalReelSpinSubStrategiesStrategy> AdditionalSubStrategies;
    std::vector<int32_t> ReelStrip; // symbols that appear while the reel spins
    int32_t ReelStripIndex = -1;    // index of the next symbol; -1: a random index
    float SymbolPositionDelta = 0;  // distance between adjacent symbols; 0: as configured
    bool SpinBackwards = false;     // the reel spins upwards
    int32_t SoundPreIndex = 1;      // the stop sound plays this many rows before the last one
    std::string TearSymbolOption = "Spin";
    bool IsSpinning = false, IsLastMove = false;

protected:
    using Easing = std::function<float(float time, float from, float by, float duration)>;
    static float Linear(float time, float from, float by, float duration) { return from + by * time / duration; }
    Easing BeginningEasing() const; // backs up, pauses, and jumps forward
    Easing EndingEasing() const;    // overshoots and springs back
    float StepDistance() const noexcept { return SpinBackwards ? SymbolPositionDelta : -SymbolPositionDelta; }

    std::vector<Handle<SlotSymbolStrategy>>& Symbols() const;
    std::vector<float> Heights() const; // current heights of the symbols
    void SetHeights(const std::vector<float>& heights);
    std::vector<float> NextHeights() const; // heights at which the symbols rest after one step
    void EaseSlotSymbols(float time, const std::vector<float>& from, float by, float duration, const Easing& easing);
    // Animates the symbols from `time` until `duration`, and sets `time` to the end of the last frame. A frame counts
    // as no longer than `longestFrame`, so long frames slow the motion down instead of making it jump.
    Routine Ease(std::vector<float> from, float by, float duration, Easing easing, float& time,
                 float longestFrame = std::numeric_limits<float>::max());

    void MakeLastSlotSymbolFirst();
    void MakeFirstSlotSymbolLast();
    void SetSlotSymbol(size_t slot, int32_t symbol, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    // Shows the next symbol at the top of the reel, or at the bottom if SpinBackwards is set.
    void BringInSymbol(int32_t symbol, int32_t rowIndex, bool showOverlays);

    Routine DoSpinBeginning();
    Routine ContinueSpin();
    Routine DoSpinMiddle(); // moves the reel by one symbol
    virtual Routine DoSpinEnding();
    virtual Routine DoEndingDelay();
    // MoveDown() and MoveUp() move a stopped reel one symbol at a time and update `_outcome`.
    Routine MoveDown(int32_t steps, float stepSeconds, bool overshoots);
    Routine MoveUp(int32_t steps, float stepSeconds, bool overshoots);

    template<class... P, class... A>
    void StartSubStrategies(Routine (AReelSpinSubStrategy::*routine)(ReelSpinStrategy&, P...), A... a) {
        for (const auto& other : SubStrategies)
            if (other) StartRoutine(((*other).*routine)(*this, a...));
    }

    ReelOutcome _outcome; // its remaining padding is shown first when the reel spins again
    std::vector<float> _restHeights;

private:
    void Handle_UNLOAD_VIEW_ASSETS();
    void ResetReelStripIndex();
    int32_t TakeFromStrip();
    void SetOutcome(const ReelOutcome& outcome);
    struct Entry {
        int32_t symbol, row; // the row is -1 outside the window
    };
    std::vector<Entry> EntriesOf(const ReelOutcome& outcome) const;
    void CarryOverTime(float time, float duration);
    Routine Slide(std::vector<float> from);
    void FinishSlide();

    TallSymbols _tallSymbols;
    bool _isStopped = false;
    bool _isTurning = false;       // true from the wind-up until the last step at full speed ends
    bool _isMoving = false;        // true during a spin or a nudge
    float _carriedOverSeconds = 0; // time by which the last step took too long; shortens the next one
    RoutineId _ending;
    std::vector<float> _slideEnd; // final heights of the running intro or outro; empty if none is running
};

} // namespace ZodaDerira2::Strategies
