#include "slots/reels/ReelOverlayStrategy.h"

#include "slots/events/AnalyticsEventData.h"
#include "slots/stages/StageController.h"
#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AReelOverlaySubStrategy, AViewStrategy,
            (ReelsBundledAmount, OutcomeIndexRange, MultiSlotsReelSetUtility, PreviousReelLockModel), ())
QZ_STRATEGY(ReelOverlayStrategy, AViewStrategy, (ReelOverlaySubStrategies), (Init, Run, Hide, Clear))
QZ_STRATEGY(ReelOverlaySymbolSwapSubStrategy, AReelOverlaySubStrategy,
            (ReelSetStrategy, SwapSymbolStrategy, SymbolName, SymbolNameToCheck, SwapOnHide), ())

std::vector<int32_t> AReelOverlaySubStrategy::ReelsToCover(const Numbers& lockedReels) const {
    const int32_t playfieldSize = MultiSlotsReelSetUtility ? MultiSlotsReelSetUtility->TotalReelsPerReelSet() : 0;
    std::vector<int32_t> reels;
    int32_t bundleEnd = 0;
    for (const int32_t reel : lockedReels) {
        const int32_t reelInPlayfield = playfieldSize > 0 ? reel % playfieldSize : reel;
        const bool isCovered =
            reelInPlayfield != reel && std::ranges::find(lockedReels, reelInPlayfield) != lockedReels.end();
        if (isCovered || reel < bundleEnd) continue;
        bundleEnd = reel + std::max(ReelsBundledAmount, 1);
        reels.push_back(reelInPlayfield);
    }
    return reels;
}

Routine ReelOverlayStrategy::Init() {
    const auto locks = Game().Models.Get<ReelColumnLockModelStrategy>();
    co_await InTurn(ReelOverlaySubStrategies, &AReelOverlaySubStrategy::Init, locks);
}

Routine ReelOverlayStrategy::Run() {
    if (_isStoppedEarly) co_return co_await Resolve();
    const auto locks = Game().Models.Get<ReelColumnLockModelStrategy>();
    co_await InTurn(ReelOverlaySubStrategies, &AReelOverlaySubStrategy::Run, locks);
    _isShown = true;
}

Routine ReelOverlayStrategy::Resolve() {
    const auto locks = Game().Models.Get<ReelColumnLockModelStrategy>();
    for (const auto& each : std::vector(ReelOverlaySubStrategies)) {
        co_await InTurn(std::vector{each}, &AReelOverlaySubStrategy::Init, locks);
        co_await InTurn(std::vector{each}, &AReelOverlaySubStrategy::Resolve, locks);
    }
}

Routine ReelOverlayStrategy::Hide() {
    _isShown = _isStoppedEarly = false;
    _acceptsStop = false;
    co_await InTurn(ReelOverlaySubStrategies, &AReelOverlaySubStrategy::Hide);
    _acceptsStop = true;
}
Routine ReelOverlayStrategy::Clear() { return InTurn(ReelOverlaySubStrategies, &AReelOverlaySubStrategy::Clear); }

void ReelOverlayStrategy::Handle_ANALYTICS_LOG_EVENT(const Value& data) {
    const bool isStop =
        data.Is<AnalyticsEventData>() && data.As<AnalyticsEventData>().Handler == AnalyticsEventHandler::LogStopSpin;
    if (!isStop || !std::exchange(_acceptsStop, false)) return;
    _isStoppedEarly = true;
    if (_isShown) StartRoutine(Resolve());
}

Routine ReelOverlaySymbolSwapSubStrategy::Run(Locks locks) {
    PreviousReelLockModel = locks;
    if (!SwapOnHide) co_await SwapSymbols(locks);
}
Routine ReelOverlaySymbolSwapSubStrategy::Hide() {
    if (SwapOnHide) co_await SwapSymbols(PreviousReelLockModel);
}

Routine ReelOverlaySymbolSwapSubStrategy::SwapSymbols(Locks locks) {
    if (!locks || !ReelSetStrategy || !SwapSymbolStrategy) co_return;
    const Numbers reels = locks->GetOverlayReels(OutcomeIndexRange);
    for (const auto& reel : std::vector(ReelSetStrategy->SlotReelStrategies)) {
        if (std::ranges::find(reels, reel->ReelIndex) == reels.end()) continue;
        SwapSymbolsInReel(*reel);
        co_await NextFrame();
    }
    co_await NextFrame();
}

void ReelOverlaySymbolSwapSubStrategy::SwapSymbolsInReel(const SlotReelStrategy& reel) {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    const auto strip = metaData && metaData->ReelStrips ? metaData->ReelStrips->GetStrip("Reels") : std::nullopt;
    if (!strip || strip->empty() || strip->front().empty()) return;
    const Words& names = strip->front();
    for (const auto& symbol : std::vector(reel.SlotSymbolStrategies)) { // a copy, because scripts may change the list
        if (!SymbolNameToCheck.empty() && symbol->CurrentSymbolName != SymbolNameToCheck) continue;
        const auto randomIndex = static_cast<size_t>(Game().Random.Range(0, static_cast<int32_t>(names.size()) - 1));
        SwapSymbolStrategy->SwapSymbolName = SymbolName.empty() ? names[randomIndex] : SymbolName;
        SwapSymbolStrategy->StartRoutine(SwapSymbolStrategy->SwapSymbolAsset(symbol, false));
    }
}

} // namespace ZodaDerira2::Strategies
