#pragma once
// The symbols that a winning payline runs through.
//
//     const Paylines lines(game);                                     // the stage's; keep it, as it parses strings
//     const Paylines lines(game, playfields);                         // those of all playfields, one after the other
//     for (const PaylineWin& win : WinsOf(*model))
//         for (const ReelRow& place : lines.PlacesOf(win)) …          // only of the reels that have won
#include "slots/game/SlotGame.h"
#include "slots/model/WinModels.h"

namespace ZodaDerira2 {

namespace Strategies {
class MultiSlotsReelSetUtilityStrategy;
}

struct ReelRow {
    int32_t reel = 0, row = 0; // in the window, from the left and from the top
    bool operator==(const ReelRow&) const = default;
};

// For ways and scattered symbols.
std::vector<ReelRow> PlacesOf(const ModelStrategies::SingleWaysModelStrategy& win);

struct PaylineWin {
    int64_t line = 0, chips = 0;
    uint32_t reels = 0; // bits of the reels that have won; the lowest bit is the first reel
};
std::vector<PaylineWin> WinsOf(const ModelStrategies::PaylineModelStrategy& model);

class Paylines {
public:
    Paylines() = default;
    explicit Paylines(SlotGame& game);
    Paylines(SlotGame& game, const Strategies::MultiSlotsReelSetUtilityStrategy& playfields);

    size_t Count() const noexcept { return _lines.size(); }
    // The line's row on each reel of its playfield; null if there is no such line.
    const std::vector<int32_t>* RowsOf(int64_t line) const;
    std::vector<ReelRow> PlacesOf(const PaylineWin& win) const;

private:
    std::vector<std::vector<int32_t>> _lines;
    std::vector<int32_t> _firstReels; // for each line, the first reel of its playfield; empty: there is only one
};

} // namespace ZodaDerira2
