#pragma once
// The paylines of one playfield of several (MultiSlotsReelSetStrategy.h), and how the paytable shows them.
//
//     "Lines0": {"Type": "MultiSlotsPaylineContainerUtilityStrategy",
//                "MetaData": {"Paylines": ["0,1,2,1,0", "1,1,1,1,1"], "SymbolRows": 3}}      the row on each of its reels
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class MultiSlotsPaylineContainerUtilityStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsPaylineContainerUtilityStrategy>& type);

    void Init() { PaylineList = ReelPaylines{.Paylines = Paylines}.PaylineList(); }

    Words Paylines;
    std::vector<std::vector<int32_t>> PaylineList; // the rows in `Paylines`, as numbers

    int32_t SymbolRows = 0;                                                // on the reels
    int32_t PaylineLayoutColumnsPerPage = 0, PaylineLayoutRowsPerPage = 0; // on one card of the paytable
    float PaylineLayoutXOffset = 0, PaylineLayoutYOffset = 0; // distances between paylines: to the right, and down
    int32_t CardStartIndex = 0, CardEndIndex = 0;             // the cards that show the paylines
};

} // namespace ZodaDerira2::Strategies
