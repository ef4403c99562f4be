#pragma once
// Moves the symbols of one reel: winds it up, lets it turn a symbol at a time, and brings it to rest on an outcome.
//
//     "ReelSpin0": {"Type": "ReelSpinStrategy", "Strategies": {"ConfigurationData": "Spin"}}
//
//     StartRoutine(spin.StartSpin());
//     co_await spin.StopSpin({.rows = {4, 0, 7}, .before = {1}, .after = {2}}, [](SlotReelStrategy& reel) { … });
//
// Symbols that leave the reel at one end come back at the other as the next ones, so the reel's list of symbols always
// goes from top to bottom. When the reel stops, the padding below the window enters first, then the rows from the last
// to the first, and then the padding above. AReelSpinSubStrategy.h shows where other strategies can take part.
#include "slots/reels/AReelSpinSubStrategy.h"
#include "slots/reels/ReelSpinConfiguration.h"
#include "slots/reels/TallSymbols.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotReelStrategy;
using ReelCallback = std::function<void(SlotReelStrategy& reel)>;

// More sub-strategies, which several reels can share.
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
    void Destroyed() override { _isTurning = false; } // StopSpin may be waiting for this

    void Init(SlotReelStrategy& reel, const std::vector<int32_t>& reelStrip);
    void SetReelStrip(const std::vector<int32_t>& reelStrip); // starts at a random place in it

    virtual Routine StartSpin(); // ends when the reel turns freely
    // Ends when the reel rests. `onSound` is called when the stop should be heard.
    virtual Routine StopSpin(ReelOutcome outcome, ReelCallback onSound);
    void DisplayOutcome(const ReelOutcome& outcome); // without any motion
    bool IsReelStopped() const noexcept { return _isStopped; }

    void PositionForIntro(); // moves the reel above its place, by its own height
    Routine PlayIntro();     // moves it from there to its place
    Routine PlayOutro();     // moves it down by its own height
    Routine Nudge();         // moves a resting reel as far as the reply says
    void ToggleSpinDirection() { SpinBackwards = !SpinBackwards; }

    Handle<SlotReelStrategy> Reel;
    Handle<ReelSpinConfiguration> ConfigurationData;
    std::vector<Handle<AReelSpinSubStrategy>> SubStrategies;
    Handle<AdditionalReelSpinSubStrategiesStrategy> AdditionalSubStrategies;
    std::vector<int32_t> ReelStrip; // the symbols that come while it turns
    int32_t ReelStripIndex = -1;    // the index of the next one; -1: a random one
    float SymbolPositionDelta = 0;  // from a symbol up to the one above it; 0: as the configuration says
    bool SpinBackwards = false;     // upwards
    int32_t SoundPreIndex = 1;      // how many rows before the last one the stop is heard
    std::string TearSymbolOption = "Spin";
    bool IsSpinning = false, IsLastMove = false;

protected:
    using Easing = std::function<float(float time, float from, float by, float duration)>;
    static float Linear(float time, float from, float by, float duration) { return from + by * time / duration; }
    Easing BeginningEasing() const; // backs up, waits, and runs off
    Easing EndingEasing() const;    // goes too far, and comes back
    float Step() const noexcept { return SpinBackwards ? SymbolPositionDelta : -SymbolPositionDelta; }

    std::vector<Handle<SlotSymbolStrategy>>& Symbols() const;
    std::vector<float> Heights() const; // where the symbols are now
    void SetHeights(const std::vector<float>& heights);
    std::vector<float> NextHeights() const; // where the resting symbols would be after one step
    void EaseSlotSymbols(float time, const std::vector<float>& from, float by, float duration, const Easing& easing);
    // Moves the symbols from `time` until `duration`, and sets `time` to the end of the last frame. A long frame counts
    // as `longestFrame`: the motion slows down instead of skipping anything.
    Routine Ease(std::vector<float> from, float by, float duration, Easing easing, float& time,
                 float longestFrame = std::numeric_limits<float>::max());

    void MakeLastSlotSymbolFirst();
    void MakeFirstSlotSymbolLast();
    void SetSlotSymbol(size_t slot, int32_t symbol, int32_t reelIndex, int32_t rowIndex, bool showOverlays);
    void Enter(int32_t symbol, int32_t rowIndex, bool showOverlays); // shows the next symbol, where symbols come in

    Routine DoSpinBeginning();
    Routine ContinueSpin();
    Routine DoSpinMiddle(); // a step by one symbol
    virtual Routine DoSpinEnding();
    virtual Routine DoEndingDelay();
    // These move a resting reel, one symbol at a time, and its `_outcome` with it.
    Routine MoveDown(int32_t steps, float stepSeconds, bool swings);
    Routine MoveUp(int32_t steps, float stepSeconds, bool swings);

    template<class... P, class... A> void Hook(Routine (AReelSpinSubStrategy::*hook)(ReelSpinStrategy&, P...), A... a) {
        for (const auto& other : SubStrategies)
            if (other) StartRoutine(((*other).*hook)(*this, a...));
    }

    ReelOutcome _outcome; // its remaining padding comes in when the reel turns again
    std::vector<float> _restHeights;

private:
    void Handle_UNLOAD_VIEW_ASSETS();
    void ResetReelStripIndex();
    int32_t TakeFromStrip();
    void TakeOutcome(const ReelOutcome& outcome);
    struct Entry {
        int32_t symbol, row; // the row is -1 outside the window
    };
    std::vector<Entry> EntriesOf(const ReelOutcome& outcome) const;
    void KeepTimeBeyond(float time, float duration);
    Routine Slide(std::vector<float> from);
    void FinishSlide();

    TallSymbols _tallSymbols;
    bool _isStopped = false;
    bool _isTurning = false; // from the wind-up to the end of the last free step
    bool _isMoving = false;  // in a spin or a nudge
    float _beyondStep = 0;   // if the last step took too long, the next one is shorter by this
    RoutineId _ending;
    std::vector<float> _slideEnd; // where an intro or outro takes the symbols; empty if none is running
};

} // namespace ZodaDerira2::Strategies
