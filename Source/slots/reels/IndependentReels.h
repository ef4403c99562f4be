#pragma once
// Strategies for machines in which every cell spins independently. Each cell is a reel with one row. Reels are numbered
// row by row: with five columns, the reel in the third column of the second row has the index 2 + 1 * 5.
//
//     "Cell7": {"Type": "IndependentSlotReelStrategy", "Tags": {"SlotReelObject": "Window7"}, …},
//     "Locks": {"Type": "IndependentReelLockStrategy", "MetaData": {"NumReels": 5, "NumRows": 3},
//               "Strategies": {"ReelSet": "Reels"}}
#include "slots/bonus/OverlayControllerStrategy.h"

namespace ZodaDerira2::Strategies {

// The reel of one cell. Its symbols are only visible inside the cell's window.
class IndependentSlotReelStrategy final : public SlotReelStrategy {
public:
    static void Describe(DescriptionOf<IndependentSlotReelStrategy>& type);
    void Init(int32_t reelIndex, const ReelOutcome& outcome, const std::vector<int32_t>& reelStrip) override;

private:
    Handle<SceneObject> SlotReelObject; // has the size of the window and contains everything that the cell shows
};

// Keeps a symbol in place by locking its reel instead of covering it with another symbol. Columns and rows refer to the
// cells of the machine.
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
