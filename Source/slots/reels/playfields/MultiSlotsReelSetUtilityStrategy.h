#pragma once
// Knows how many playfields a machine has (MultiSlotsReelSetStrategy.h), and in which one a reel or a payline is.
//
//     "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy",
//                    "Strategies": {"SceneObjectContainerList": "PlayfieldObjects",        one object for each playfield
//                                   "PaylineContainerUtility": ["Lines0", "Lines1"]}}      the lines of each
//
//     playfields->Init(reelCount);                                  // the caller says how many reels there are
//     const int32_t playfield = playfields->ActivePlayfieldIndexFromPaylineIndex(line);  // among all playfields' lines
//     const int32_t itsLine = playfields->GetSinglePaylineIndex(playfield, line);
//     Playfields:GetSinglePaylineIndex(playfield, line)              -- the same in scripts
//
// Without containers all playfields have the paylines of the stage. Without the list of objects all reels and lines are
// in playfield 0, and the totals are 0.
#include "slots/reels/playfields/MultiSlotsPaylineContainerUtilityStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class SlotSymbolStrategy;

class MultiSlotsReelSetUtilityStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsReelSetUtilityStrategy>& type);

    void Init(int32_t reelCount);
    int32_t TotalReelSets() const noexcept { return _reelSets; }
    int32_t TotalReelsPerReelSet() const noexcept { return _reelsPerReelSet; }

    int32_t GetPlayfieldIndexFromReelIndex(int32_t index) const;
    int32_t ActivePlayfieldIndexFromPaylineIndex(int32_t index) const;
    int32_t GetSinglePaylineIndex(int32_t index) const; // if all playfields have the stage's paylines
    int32_t GetSinglePaylineIndex(int32_t playfield, int32_t index) const;
    bool HasSymbolPlayfieldExtension(const SlotSymbolStrategy& symbol) const; // whether the symbol may have an overlay

    Handle<SceneObjectListStrategy> SceneObjectContainerList;
    std::vector<Handle<MultiSlotsPaylineContainerUtilityStrategy>> PaylineContainerUtility;

private:
    int32_t StagePaylines() const;

    // A symbol may have an overlay if the name of its object contains one of these. Empty: all symbols may.
    Words PlayfieldOverlayToDisplayExtension;
    int32_t _reelSets = 0, _reelsPerReelSet = 0;
};

} // namespace ZodaDerira2::Strategies
