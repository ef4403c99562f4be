#pragma once
// The paylines of one playfield (see MultiSlotsReelSetStrategy.h) and their layout in the paytable.
//
//     "Lines0": {"Type": "MultiSlotsPaylineContainerUtilityStrategy",
//                "MetaData": {"Paylines": ["0,1,2,1,0", "1,1,1,1,1"], "SymbolRows": 3}}      one row index per reel
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class MultiSlotsPaylineContainerUtilityStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsPaylineContainerUtilityStrategy>& type);

    void Init() { PaylineList = ReelPaylines{.Paylines = Paylines}.PaylineList(); }

    Words Paylines;
    std::vector<std::vector<int32_t>> PaylineList; // `Paylines`, parsed into row indexes

    int32_t SymbolRows = 0;                                                // number of rows on the reels
    int32_t PaylineLayoutColumnsPerPage = 0, PaylineLayoutRowsPerPage = 0; // on each card of the paytable
    float PaylineLayoutXOffset = 0, PaylineLayoutYOffset = 0; // horizontal and vertical distance between paylines
    int32_t CardStartIndex = 0, CardEndIndex = 0;             // first and last card that show the paylines
};

} // namespace ZodaDerira2::Strategies
