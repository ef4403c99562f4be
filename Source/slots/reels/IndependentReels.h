#pragma once
// For machines in which every cell spins on its own: each cell is a reel of one row, and they are numbered row by row.
// The reel in the third column and the second row is number 2 + 1 * 5.
//
//     "Cell7": {"Type": "IndependentSlotReelStrategy", "Tags": {"SlotReelObject": "Window7"}, …},
//     "Locks": {"Type": "IndependentReelLockStrategy", "MetaData": {"NumReels": 5, "NumRows": 3},
//               "Strategies": {"ReelSet": "Reels"}}
#include "slots/bonus/OverlayControllerStrategy.h"

namespace ZodaDerira2::Strategies {

// The reel of one cell. Its symbols are only visible in the cell's window.
class IndependentSlotReelStrategy final : public SlotReelStrategy {
public:
    static void Describe(DescriptionOf<IndependentSlotReelStrategy>& type);
    void Init(int32_t reelIndex, const ReelOutcome& outcome, const std::vector<int32_t>& reelStrip) override;

private:
    Handle<SceneObject> SlotReelObject; // as large as the window, and the parent of all that the cell shows
};

// Keeps a symbol in place by locking its reel, instead of laying another symbol over it. Columns and rows are those of
// the machine.
class IndependentReelLockStrategy final : public OverlayControllerStrategy {
public:
    static void Describe(DescriptionOf<IndependentReelLockStrategy>& type);
    SlotSymbolStrategy* ActivateSymbol(int32_t column, int32_t row, const std::string& symbolName,
                                       bool enable) override;
    std::vector<SlotSymbolStrategy*> ActivateSymbols(int32_t column, const std::string& symbolName,
                                                     const std::optional<std::vector<int32_t>>& rows,
                                                     bool enable) override;

private:
    int32_t NumReels = 5, NumRows = 3;
};

} // namespace ZodaDerira2::Strategies
