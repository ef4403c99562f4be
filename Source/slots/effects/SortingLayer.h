#pragma once
// The layers of a slot machine's graphics. On a canvas that sorts by depth (engine/ui/Canvas.h), each layer is drawn
// over the previous ones, regardless of depth. Graphics without a layer are drawn below all layers.
//
//     graphic._order = OrderIn(SortingLayer::Paylines, 3);          // orders in a layer: -50,000 to 49,999, usually 0
//     const auto [layer, order] = GetSortingPlace(graphic._order);
#include "slots/Names.h"

namespace ZodaDerira2 {

// clang-format off
enum class SortingLayer : int32_t {
    Background, SymbolBG, SymbolFG, SymbolBlocker, Foreground, Paylines, SymbolWinBG, SymbolEffect, SymbolWinFG, Bonus,
    Celebration, Progressive, PromoBanner, MainMenu, Default, HUD,
    TransitionFX, GameCard, Dialog, ToolTip
};
// clang-format on
void Describe(DescriptionOf<SortingLayer>& type);

int32_t OrderIn(SortingLayer layer, int32_t order);
int32_t OrderIn(std::string_view layerName, int32_t order); // returns `order` if there is no such layer

struct SortingPlace {
    int32_t layer; // -1: none
    int32_t order;
    static constexpr int32_t cLowest = -50'000, cHighest = 49'999;
};
SortingPlace GetSortingPlace(int32_t order);

} // namespace ZodaDerira2
