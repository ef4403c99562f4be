#include "slots/bonus/symbols/RevealRemappedSymbolsStrategy.h"

namespace ZodaDerira2::Strategies {

void RevealRemappedSymbolsStrategy::Describe(DescriptionOf<RevealRemappedSymbolsStrategy>& type) {
    using Self = RevealRemappedSymbolsStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ReelSet, OverlayController, SymbolSpinOutcomeProvider, ShowOnReelsDelayTime,
            ShowOnOverlayDelayTime)
    QZ_EACH(QZ_STRATEGY_METHOD, ShowOnReels, ShowOnReelWithReelIndex, ShowOnOverlay, TransferOverlaySymbolToReels,
            ClearOverlay)
    DescribeMethod<&Self::ShowOnReel>(type, "ShowOnReelWithReelIndex"); // scripts pass a number
}

std::string RevealRemappedSymbolsStrategy::OutcomeName(const std::string& landed, int32_t reel, int32_t row) const {
    return SymbolSpinOutcomeProvider ? SymbolSpinOutcomeProvider->GetSymbolSpinOutcome(landed, reel, row) : landed;
}

void RevealRemappedSymbolsStrategy::ForEachPlace(
    const std::function<void(const SlotReelStrategy& reel, int32_t row)>& call) const {
    for (const auto& reel : ReelSet->SlotReelStrategies)
        for (int32_t row = 0; row < reel->VisibleRows(); ++row) call(*reel, row);
}

// Returns the name of the symbol that landed in this row, even if a different symbol has been revealed since.
static std::string LandedName(const SlotReelStrategy& reel, int32_t row, const SlotSymbolStrategy& symbol) {
    const auto& landed = reel.ReelBySymbolIndex;
    const auto place = static_cast<size_t>(row);
    return place < landed.size() ? symbol.GetSymbolName(landed[place]) : symbol.CurrentSymbolName;
}

bool RevealRemappedSymbolsStrategy::DisplayRemapsIfFound(const SlotReelStrategy& reel) {
    bool hasChanged = false;
    for (int32_t row = 0; row < reel.VisibleRows(); ++row) {
        SlotSymbolStrategy* symbol = reel.GetSlotSymbol(row);
        if (!symbol) continue;
        const std::string landed = LandedName(reel, row, *symbol), name = OutcomeName(landed, reel.ReelIndex, row);
        if (name == landed || name == symbol->CurrentSymbolName) continue;
        symbol->DisplaySymbol(name, symbol->ReelIndex, symbol->RowIndex, true);
        PlaySound(name);
        hasChanged = true;
    }
    return hasChanged;
}

Routine RevealRemappedSymbolsStrategy::ShowOnReels() {
    bool hasChanged = false;
    for (const auto& reel : ReelSet->SlotReelStrategies) hasChanged |= DisplayRemapsIfFound(*reel);
    if (hasChanged) co_await TimeSpan::FromSeconds(ShowOnReelsDelayTime);
}

Routine RevealRemappedSymbolsStrategy::ShowOnReel(int32_t index) {
    if (index < 0 || index >= std::ssize(ReelSet->SlotReelStrategies)) co_return;
    if (DisplayRemapsIfFound(*ReelSet->SlotReelStrategies[static_cast<size_t>(index)]))
        co_await TimeSpan::FromSeconds(ShowOnReelsDelayTime);
}

Routine RevealRemappedSymbolsStrategy::ShowOnOverlay() {
    const auto names = Model<SpinMetaDataModelStrategy>();
    const auto spin = Model<SpinModelStrategy>();
    if (!names || !spin) co_return;
    bool hasChanged = false;
    for (int32_t reel = 0; reel < std::ssize(spin->ReelsBySymbolIndex); ++reel) {
        int32_t row = -1;
        for (const int32_t symbol : spin->ReelsBySymbolIndex[static_cast<size_t>(reel)]) {
            ++row;
            if (symbol < 0 || symbol >= std::ssize(names->SymbolsAtIndexPosition)) continue;
            const std::string& landed = names->SymbolsAtIndexPosition[static_cast<size_t>(symbol)];
            const std::string name = OutcomeName(landed, reel, row);
            hasChanged |= name != landed && OverlayController->ActivateSymbol(reel, row, name, true);
        }
    }
    if (hasChanged) co_await TimeSpan::FromSeconds(ShowOnOverlayDelayTime);
}

void RevealRemappedSymbolsStrategy::TransferOverlaySymbolToReels() {
    ForEachPlace([this](const SlotReelStrategy& reel, int32_t row) {
        if (!OverlayController->IsShown(reel.ReelIndex, row)) return;
        const std::string name = OverlayController->GetOverlaySlotSymbol(reel.ReelIndex, row)->CurrentSymbolName;
        if (SlotSymbolStrategy* symbol = reel.GetSlotSymbol(row)) symbol->DisplaySymbol(name, -1, -1, true);
        OverlayController->ActivateSymbol(reel.ReelIndex, row, "", false);
    });
}

void RevealRemappedSymbolsStrategy::ClearOverlay() {
    ForEachPlace([this](const SlotReelStrategy& reel, int32_t row) {
        OverlayController->ActivateSymbol(reel.ReelIndex, row, "", false);
    });
}

} // namespace ZodaDerira2::Strategies
