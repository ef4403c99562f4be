#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(SortingLayer, Background, SymbolBG, SymbolFG, SymbolBlocker, Foreground, Paylines, SymbolWinBG,
               SymbolEffect, SymbolWinFG, Bonus, Celebration, Progressive, PromoBanner, MainMenu, Default, HUD,
               TransitionFX, GameCard, Dialog, ToolTip)

int32_t OrderIn(SortingLayer layer, int32_t order) { return (static_cast<int32_t>(layer) + 1) * 1000 + order; }

int32_t OrderIn(std::string_view layerName, int32_t order) {
    for (const Enumerator& layer : TypeOf<SortingLayer>().Enumerators())
        if (layer.name == layerName) return OrderIn(static_cast<SortingLayer>(layer.value), order);
    return order;
}

} // namespace ZodaDerira2
