#include "slots/reels/IndependentReels.h"

#include "engine/ui/Mask.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(IndependentSlotReelStrategy, SlotReelStrategy, (SlotReelObject), ())
QZ_STRATEGY(IndependentReelLockStrategy, OverlayControllerStrategy, (NumReels, NumRows), ())

void IndependentSlotReelStrategy::Init(int32_t reelIndex, const ReelOutcome& outcome,
                                       const std::vector<int32_t>& reelStrip) {
    SlotReelStrategy::Init(reelIndex, outcome, reelStrip);
    if (SlotReelObject && !SlotReelObject->Get<Mask>()) SlotReelObject->Add<Mask>();
}

SlotSymbolStrategy* IndependentReelLockStrategy::ActivateSymbol(int32_t column, int32_t row,
                                                                const std::string& symbolName, bool enable) {
    const int32_t reel = column + row * NumReels;
    ReelSet->LockReel(reel, enable);
    auto* symbol = ReelSet->SlotReelStrategies.at(static_cast<size_t>(reel))->GetSlotSymbol(0);
    if (enable && symbol && symbol->CurrentSymbolName != symbolName) symbol->DisplaySymbol(symbolName, reel, 0, true);
    return symbol;
}

std::vector<SlotSymbolStrategy*>
IndependentReelLockStrategy::ActivateSymbols(int32_t column, const std::string& symbolName,
                                             const std::optional<std::vector<int32_t>>& rows, bool enable) {
    std::vector<SlotSymbolStrategy*> symbols;
    if (rows)
        for (const int32_t row : *rows) symbols.push_back(ActivateSymbol(column, row, symbolName, enable));
    else
        for (int32_t row = 0; row < ClampCount(NumRows); ++row)
            symbols.push_back(ActivateSymbol(column, row, symbolName, enable));
    return symbols;
}

} // namespace ZodaDerira2::Strategies
