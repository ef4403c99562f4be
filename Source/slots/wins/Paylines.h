#pragma once
// The paylines of a machine, and the positions of the symbols in each win.
//
//     const Paylines lines(game);                                     // the stage's paylines (slow: parses strings)
//     const Paylines lines(game, playfields);                         // the paylines of all playfields
//     for (const PaylineWin& win : WinsOf(*model))
//         for (const ReelRow& place : lines.PlacesOf(win)) …          // only on the reels that have won
#include "slots/game/SlotGame.h"
#include "slots/model/WinModels.h"

namespace ZodaDerira2 {

namespace Strategies {
class MultiSlotsReelSetUtilityStrategy;
}

struct ReelRow {
    int32_t reel = 0, row = 0; // counted from the left and from the top of the window
    bool operator==(const ReelRow&) const = default;
};

// Returns the positions of the symbols in a ways win or a scatter win.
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
    // Returns the line's row on each reel of its playfield, or null if there is no such line.
    const std::vector<int32_t>* RowsOf(int64_t line) const;
    std::vector<ReelRow> PlacesOf(const PaylineWin& win) const;

private:
    std::vector<std::vector<int32_t>> _lines;
    std::vector<int32_t> _firstReels; // the first reel of each line's playfield; empty if there is only one playfield
};

} // namespace ZodaDerira2
