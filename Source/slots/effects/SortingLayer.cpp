#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(SortingLayer, Background, SymbolBG, SymbolFG, SymbolBlocker, Foreground, Paylines, SymbolWinBG,
               SymbolEffect, SymbolWinFG, Bonus, Celebration, Progressive, PromoBanner, MainMenu, Default, HUD,
               TransitionFX, GameCard, Dialog, ToolTip)

static constexpr int32_t cStep = SortingPlace::cHighest - SortingPlace::cLowest + 1;

int32_t OrderIn(SortingLayer layer, int32_t order) { return (static_cast<int32_t>(layer) + 1) * cStep + order; }

int32_t OrderIn(std::string_view layerName, int32_t order) {
    for (const Enumerator& layer : TypeOf<SortingLayer>().Enumerators())
        if (layer.name == layerName) return OrderIn(static_cast<SortingLayer>(layer.value), order);
    if (!layerName.empty()) QzLogger::LogWarning("Slots", "There is no sorting layer {0}.", layerName);
    return order;
}

SortingPlace GetSortingPlace(int32_t order) {
    const int32_t above = std::max(0, order - SortingPlace::cLowest) / cStep; // orders below cLowest have no layer
    return {above - 1, order - above * cStep};
}

} // namespace ZodaDerira2
