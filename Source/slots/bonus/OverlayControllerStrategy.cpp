#include "slots/bonus/OverlayControllerStrategy.h"

#include "runtime/types/Array.h"

namespace ZodaDerira2::Strategies {

void OverlayControllerStrategy::Describe(DescriptionOf<OverlayControllerStrategy>& type) {
    using Self = OverlayControllerStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ReelSet, OverlaySymbolStrategies)
    QZ_EACH(QZ_STRATEGY_METHOD, Init, SetAllSymbolsTo, ActivateSymbol, ActivateSymbols, GetOverlaySlotSymbol)
    type.Property("SymbolEnabled", &Self::SymbolEnabled);
}

void OverlayControllerStrategy::Init() {
    for (const auto& symbol : OverlaySymbolStrategies) symbol->Init(nullptr);
}

// Clears the symbols, because the next stage may use the same art without a strategy that clears them.
void OverlayControllerStrategy::Handle_UNLOAD_VIEW_ASSETS() {
    for (const auto& symbol : OverlaySymbolStrategies)
        if (symbol && !symbol->CurrentSymbolName.empty()) symbol->Clear();
}

SlotSymbolStrategy* OverlayControllerStrategy::GetOverlaySlotSymbol(int32_t reel, int32_t row) const {
    for (const auto& symbol : OverlaySymbolStrategies)
        if (symbol->ReelIndex == reel && symbol->RowIndex == row) return symbol.Get();
    return nullptr;
}

bool OverlayControllerStrategy::IsShown(int32_t reel, int32_t row) const {
    const auto* symbol = GetOverlaySlotSymbol(reel, row);
    return symbol && !symbol->CurrentSymbolName.empty();
}

Array<Array<bool>> OverlayControllerStrategy::SymbolEnabled() const {
    Array<Array<bool>> shown;
    if (!ReelSet) return shown;
    for (const auto& reel : ReelSet->SlotReelStrategies) {
        Array<bool>& rows = shown.emplace_back();
        for (size_t row = 0; row < reel->SlotSymbolStrategies.size(); ++row)
            rows.push_back(IsShown(reel->ReelIndex, static_cast<int32_t>(row)));
    }
    return shown;
}

bool OverlayControllerStrategy::Covers(const SlotSymbolStrategy& symbol) const {
    return IsShown(symbol.ReelIndex, symbol.RowIndex) &&
           GetOverlaySlotSymbol(symbol.ReelIndex, symbol.RowIndex) != &symbol;
}

static void ShowOrClear(SlotSymbolStrategy& symbol, const std::string& name, bool isShown) {
    if (isShown)
        symbol.DisplaySymbol(name, symbol.ReelIndex, symbol.RowIndex, true);
    else
        symbol.Clear();
}

SlotSymbolStrategy* OverlayControllerStrategy::ActivateSymbol(int32_t reel, int32_t row, const std::string& symbolName,
                                                              bool enable) {
    auto* symbol = GetOverlaySlotSymbol(reel, row);
    if (symbol) ShowOrClear(*symbol, symbolName, enable);
    return symbol;
}

std::vector<SlotSymbolStrategy*>
OverlayControllerStrategy::ActivateSymbols(int32_t reel, const std::string& symbolName,
                                           const std::optional<std::vector<int32_t>>& rows, bool enable) {
    std::vector<SlotSymbolStrategy*> symbols;
    for (const auto& symbol : OverlaySymbolStrategies)
        if (symbol->ReelIndex == reel) symbols.push_back(symbol.Get());
    std::ranges::stable_sort(symbols, {}, &SlotSymbolStrategy::RowIndex);
    for (int32_t row = 0; row < std::ssize(symbols); ++row) {
        SlotSymbolStrategy& symbol = *symbols[static_cast<size_t>(row)];
        const bool isSelected = !rows || std::ranges::find(*rows, row) != rows->end();
        const bool keepsSymbol = rows && enable && !symbol.CurrentSymbolName.empty();
        if (isSelected && !keepsSymbol) ShowOrClear(symbol, symbolName, enable);
    }
    return symbols;
}

Routine OverlayControllerStrategy::SetAllSymbolsTo(Words words) {
    for (const auto& symbol : OverlaySymbolStrategies)
        ActivateSymbol(symbol->ReelIndex, symbol->RowIndex, Word(words, 0), Word(words, 1, false));
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
