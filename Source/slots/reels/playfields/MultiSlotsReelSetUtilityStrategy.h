#pragma once
// Provides the number of playfields of a machine (see MultiSlotsReelSetStrategy.h), and finds the playfield of a reel
// or payline.
//
//     "Playfields": {"Type": "MultiSlotsReelSetUtilityStrategy",
//                    "Strategies": {"SceneObjectContainerList": "PlayfieldObjects",        one object per playfield
//                                   "PaylineContainerUtility": ["Lines0", "Lines1"]}}      each playfield's paylines
//
//     playfields->Init(reelCount);                                  // the caller provides the number of reels
//     const int32_t playfield = playfields->ActivePlayfieldIndexFromPaylineIndex(line);  // counted across playfields
//     const int32_t itsLine = playfields->GetSinglePaylineIndex(playfield, line);
//     Playfields:GetSinglePaylineIndex(playfield, line)              -- the same in scripts
//
// If PaylineContainerUtility is empty, all playfields use the stage's paylines. Without SceneObjectContainerList, all
// reels and paylines belong to playfield 0, and the totals are 0.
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
    int32_t GetSinglePaylineIndex(int32_t index) const; // for playfields that use the stage's paylines
    int32_t GetSinglePaylineIndex(int32_t playfield, int32_t index) const;
    bool HasSymbolPlayfieldExtension(const SlotSymbolStrategy& symbol) const; // whether the symbol may have an overlay

    Handle<SceneObjectListStrategy> SceneObjectContainerList;
    std::vector<Handle<MultiSlotsPaylineContainerUtilityStrategy>> PaylineContainerUtility;

private:
    int32_t StagePaylineCount() const;

    // A symbol may have an overlay if the name of its object contains one of these strings, or if the list is empty.
    Words PlayfieldOverlayToDisplayExtension;
    int32_t _reelSets = 0, _reelsPerReelSet = 0;
};

} // namespace ZodaDerira2::Strategies
