#pragma once
// Presents the wins of a spin, first all together and then one after another. Its sub-strategies
// (AWinCyclerSubStrategy.h) draw the wins. They are called in configuration order.
//
//     "Wins": {"Type": "WinCyclerStrategy", "MetaData": {"ResolveSpeed": 0.6, "WaitTime": 0.9},
//              "Strategies": {"SlotReelStrategies": ["Reel0", …], "SubStrategies": ["Lines", "Light"]}}
//     "wait Wins Init"                                                             // when the stage begins
//     "call Wins Reset", "wait Wins FetchData", "wait Wins ShowOutcomes"           // after a spin
//     "call Wins CycleOutcomes"                             // repeats scatter, ways and payline wins
//     "call Wins CycleOutcomesOnce"                         // a single pass; then sends CHANGE_STATE with `NextEvent`
//
// The state that calls CycleOutcomesOnce must also wait for `NextEvent`. In any later state, a new spin ends the single
// pass, and the event isn't sent.
//
// The presentation ends when the player skips it or spins again. Nothing more is shown until Reset is called.
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/strategies/IgnoringStrategy.h"
#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

// The data of PAYLINE_WIN. Models that the machine doesn't use are null.
struct SpinDataObject {
    static void Describe(DescriptionOf<SpinDataObject>& type);
    Ref<PaylineModelStrategy> PLW;
    Ref<ScatterPayModelStrategy> Scatter;
    Ref<WaysModelStrategy> Ways;
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
};

class WinCyclerStrategy : public IgnoringStrategy {
public:
    static void Describe(DescriptionOf<WinCyclerStrategy>& type);
    void Created() override {
        On(CoreEvents::CHANGE_STATE, &WinCyclerStrategy::Handle_CHANGE_STATE);
        On(ArtEvent::BEGIN_SPIN, &WinCyclerStrategy::Handle_BEGIN_SPIN);
    }

    Routine Init();
    void Reset() { _isSkipped = false; }
    Routine FetchData();
    Routine ShowOutcomes();
    Routine HideOutcomes();
    void HighlightAllWinningSymbols();
    void CycleOutcomes();
    Routine CycleOutcomesOnce();
    Routine EndCycleOutcomes();
    Routine ShowBonusHighlight(); // only if the spin has triggered something, such as free spins
    Routine HideBonusHighlight();
    Routine PreCycleEvents() { co_await NextFrame(); }
    Routine CleanUp() { co_await NextFrame(); }
    void SetNextEvent(const Words& words) { NextEvent = Word(words, 0, NextEvent); }
    void SetWaitTime(const Words& words);

protected:
    Handle<MultiSlotsReelSetUtilityStrategy> _playfields; // null if there is only one playfield

private:
    using SubStrategyCall = std::function<Routine(AWinCyclerSubStrategy&)>;

    void Handle_CHANGE_STATE(const Value& state);
    void Handle_BEGIN_SPIN();
    void StartAll(const SubStrategyCall& call, bool includesIgnored = false);
    Routine Play(SubStrategyCall call); // waits for each sub-strategy whose EvalType is "Wait"
    Routine Cycle(bool isEndless);
    std::vector<SubStrategyCall> Outcomes() const;

    std::vector<Handle<AWinCyclerSubStrategy>> SubStrategies;
    SlotReels SlotReelStrategies;
    float ResolveSpeed = 0, WaitTime = 0;
    float ShowOutcomesDelay = 0;
    bool HighlightSymbolsOnShowOutcomes = false;
    float CycleGapWaitTime = 0; // seconds between two wins; at least 0.1
    std::string NextEvent = "OnSkip", SkipEventName = "OnSkip", SpinEventName = "OnSpin";
    std::string PaylineModelName = "PaylineModelStrategy", WaysModelName = "WaysModelStrategy",
                ScatterModelName = "ScatterPayModelStrategy";

    Paylines _paylines;
    SpinDataObject _spin;
    bool _isShowing = false, _isSkipped = false;
    RoutineId _cycle;
    std::optional<int64_t> _singlePassState; // SlotGame::StatesEntered when the single pass began; empty: endless cycle
};

// For machines with several playfields. Payline indexes continue from one playfield to the next.
class MultiSlotsWinCyclerStrategy final : public WinCyclerStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsWinCyclerStrategy>& type);
};

} // namespace ZodaDerira2::Strategies
