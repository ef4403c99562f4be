#include "slots/wins/WinCyclerStrategy.h"

#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_RECORD(SpinDataObject, PLW, Scatter, Ways, MultiSlotsReelSetUtilityStrategy)
QZ_STRATEGY(WinCyclerStrategy, IgnoringStrategy,
            (SubStrategies, SlotReelStrategies, ResolveSpeed, WaitTime, ShowOutcomesDelay,
             HighlightSymbolsOnShowOutcomes, CycleGapWaitTime, NextEvent, SkipEventName, SpinEventName,
             PaylineModelName, WaysModelName, ScatterModelName),
            (Init, Reset, FetchData, ShowOutcomes, HideOutcomes, HighlightAllWinningSymbols, CycleOutcomes,
             CycleOutcomesOnce, EndCycleOutcomes, ShowBonusHighlight, HideBonusHighlight, PreCycleEvents, CleanUp,
             SetNextEvent, SetWaitTime))

void MultiSlotsWinCyclerStrategy::Describe(DescriptionOf<MultiSlotsWinCyclerStrategy>& type) {
    type.Base<WinCyclerStrategy>();
    type.Constructor<>();
    type.Field("MultiSlotsReelSetUtilityStrategy", &MultiSlotsWinCyclerStrategy::_playfields);
}

Routine WinCyclerStrategy::Init() {
    if (_playfields) _playfields->Init(static_cast<int32_t>(SlotReelStrategies.size()));
    _paylines = _playfields ? Paylines(Game(), *_playfields) : Paylines(Game());
    co_await InTurn(SubStrategies, &AWinCyclerSubStrategy::Init, SlotReelStrategies, ResolveSpeed, WaitTime);
    co_await NextFrame();
}

Routine WinCyclerStrategy::FetchData() {
    _spin = {Model<PaylineModelStrategy>(PaylineModelName), Model<ScatterPayModelStrategy>(ScatterModelName),
             Model<WaysModelStrategy>(WaysModelName), _playfields};
    if (_spin.PLW || _spin.Scatter || _spin.Ways) DispatchEvent(CoreEvents::PAYLINE_WIN, _spin);
    co_await NextFrame();
}

// Iterates over a copy, because scripts may change the list, or even destroy sub-strategies that are showing a win.
void WinCyclerStrategy::StartAll(const SubStrategyCall& call, bool includesIgnored) {
    for (const auto& other : std::vector(SubStrategies))
        if (other && (includesIgnored || !IsIgnored(*other))) other->StartRoutine(call(*other));
}

Routine WinCyclerStrategy::Play(SubStrategyCall call) {
    for (const auto& each : std::vector(SubStrategies)) {
        const auto other = RefTo(each.Get());
        if (!other || IsIgnored(*other)) continue;
        if (other->IsWaitedFor())
            co_await SlotGame::CatchAndReport(call(*other));
        else
            other->StartRoutine(call(*other));
    }
}

Routine WinCyclerStrategy::ShowOutcomes() {
    if (_isSkipped) co_return;
    _isShowing = true;
    StartAll(&AWinCyclerSubStrategy::ShowOutcomes);
    if (Outcomes().empty()) co_return;
    if (HighlightSymbolsOnShowOutcomes) HighlightAllWinningSymbols();
    const ScaledClock& clock = GetWorld().GameTime;
    const TimeSpan end = clock.Elapsed() + TimeSpan::FromSeconds(ShowOutcomesDelay);
    while (clock.Elapsed() < end && !_isSkipped) co_await NextFrame();
}

Routine WinCyclerStrategy::HideOutcomes() {
    StartAll(&AWinCyclerSubStrategy::HideOutcomes, true);
    co_await NextFrame();
}

void WinCyclerStrategy::HighlightAllWinningSymbols() {
    std::vector<ReelRow> places;
    const auto add = [&](const ReelRow& place) {
        if (std::ranges::find(places, place) == places.end()) places.push_back(place);
    };
    const auto addAll = [&](const std::vector<SingleWaysModelStrategy>& wins) {
        for (const auto& win : wins)
            for (const ReelRow& place : PlacesOf(win)) add(place);
    };
    if (_spin.Scatter && !_playfields) addAll(_spin.Scatter->ProcessedScatter);
    if (_spin.Ways && !_playfields) addAll(_spin.Ways->ProcessedWays);
    if (_spin.PLW)
        for (const PaylineWin& win : WinsOf(*_spin.PLW))
            for (const ReelRow& place : _paylines.PlacesOf(win)) add(place);
    StartAll([&](AWinCyclerSubStrategy& other) { return other.HighlightSymbols(places); }, true);
}

std::vector<WinCyclerStrategy::SubStrategyCall> WinCyclerStrategy::Outcomes() const {
    std::vector<SubStrategyCall> all;
    if (_spin.Scatter)
        for (const auto& win : _spin.Scatter->ProcessedScatter)
            all.push_back([win](AWinCyclerSubStrategy& other) { return other.CycleScatterPayOutcome(win); });
    if (_spin.Ways)
        for (const auto& win : _spin.Ways->ProcessedWays)
            all.push_back([win](AWinCyclerSubStrategy& other) { return other.CycleWaysWinOutcome(win); });
    if (_spin.PLW)
        for (const PaylineWin& win : WinsOf(*_spin.PLW))
            all.push_back([win](AWinCyclerSubStrategy& other) { return other.CyclePaylineOutcome(win); });
    return all;
}

void WinCyclerStrategy::CycleOutcomes() {
    if (_isSkipped) return;
    StopRoutine(_cycle);
    _cycle = StartRoutine(Cycle(true));
}
Routine WinCyclerStrategy::CycleOutcomesOnce() {
    StopRoutine(_cycle);
    _cycle = StartRoutine(Cycle(false));
    co_await NextFrame();
}

Routine WinCyclerStrategy::Cycle(bool isEndless) {
    _singlePassState = isEndless ? std::nullopt : std::optional(Game().StatesEntered);
    // The payline wins may have changed since FetchData. This looks up their model by class, not by PaylineModelName.
    if (const auto lines = Model<PaylineModelStrategy>()) _spin.PLW = lines;
    for (bool hasNextPass = !_isSkipped; hasNextPass;) {
        const auto outcomes = Outcomes();
        for (const SubStrategyCall& outcome : outcomes) {
            co_await Play(outcome);
            co_await TimeSpan::FromSeconds(std::max(0.1f, CycleGapWaitTime));
        }
        hasNextPass = isEndless && !outcomes.empty();
    }
    if (!isEndless && !NextEvent.empty()) DispatchEvent(CoreEvents::CHANGE_STATE, NextEvent);
}

Routine WinCyclerStrategy::EndCycleOutcomes() {
    _isShowing = false;
    StopRoutine(std::exchange(_cycle, {}));
    StartAll(&AWinCyclerSubStrategy::EndCycleOutcomes);
    co_await NextFrame();
}

void WinCyclerStrategy::Handle_CHANGE_STATE(const Value& state) {
    const bool isOver = state.Is<std::string>() &&
                        (state.As<std::string>() == SkipEventName || state.As<std::string>() == SpinEventName);
    if (!_isShowing || !isOver) return;
    _isSkipped = true;
    StartRoutine(HideOutcomes());
    StartRoutine(EndCycleOutcomes());
}

// A new spin ends the cycle, but doesn't set _isSkipped, because the player may have pressed the button before the wins
// were shown. If the current state is waiting for a single pass, the pass continues: the reels that are spinning are
// others, such as those for a multiplier.
void WinCyclerStrategy::Handle_BEGIN_SPIN() {
    if (_singlePassState == Game().StatesEntered || !GetWorld().Routines.IsRunning(_cycle)) return;
    StartRoutine(HideOutcomes());
    StartRoutine(EndCycleOutcomes());
}

Routine WinCyclerStrategy::ShowBonusHighlight() {
    if (Game().Models.IsAnyTriggered()) co_await Play(&AWinCyclerSubStrategy::ShowBonusHighlight);
}
Routine WinCyclerStrategy::HideBonusHighlight() {
    co_await Play(&AWinCyclerSubStrategy::HideBonusHighlight);
    co_await NextFrame();
}

void WinCyclerStrategy::SetWaitTime(const Words& words) {
    WaitTime = Word(words, 0, WaitTime);
    for (const auto& other : SubStrategies)
        if (other) other->SetWaitTime(words);
}

} // namespace ZodaDerira2::Strategies
