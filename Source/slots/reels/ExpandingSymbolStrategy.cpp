#include "slots/reels/ExpandingSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ExpandingSymbolStrategy, ASlotReelHighlightStrategy, (ExpandedSymbolName), (WaitForLastHighlight),
            "ReelSetStrategy")

void ExpandingSymbolStrategy::HighlightReel(SlotReelStrategy& reel) {
    const auto isListed = [&](const SlotSymbolStrategy* symbol) {
        return std::ranges::find(SymbolNames, symbol->CurrentSymbolName) != SymbolNames.end();
    };
    if (std::ranges::none_of(reel.VisibleSymbols(), isListed)) return;
    _lastHighlightStart = GetWorld().GameTime.Elapsed();
    StartRoutine(Expand(&reel));
}

Routine ExpandingSymbolStrategy::Expand(Handle<SlotReelStrategy> reel) {
    const std::vector<int32_t> landed = reel->ReelBySymbolIndex;
    co_await ShowEffect(reel);
    // If the reel's symbols have changed, the next spin has begun.
    if (ExpandedSymbolName.empty() || reel->ReelBySymbolIndex != landed) co_return;
    int32_t piece = 0;
    for (SlotSymbolStrategy* symbol : reel->VisibleSymbols())
        symbol->DisplaySymbol(ExpandedSymbolName + std::to_string(piece++), -1, -1, true);
}

Routine ExpandingSymbolStrategy::WaitForLastHighlight() {
    const TimeSpan passed = GetWorld().GameTime.Elapsed() - _lastHighlightStart;
    const TimeSpan left = TimeSpan::FromSeconds(HighlightDisplayDelay) - passed;
    if (left > TimeSpan::Zero) co_await left;
}

} // namespace ZodaDerira2::Strategies
