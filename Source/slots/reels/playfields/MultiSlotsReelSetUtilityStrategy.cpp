#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

#include "slots/stages/StageController.h"
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

void MultiSlotsReelSetUtilityStrategy::Describe(DescriptionOf<MultiSlotsReelSetUtilityStrategy>& type) {
    using Self = MultiSlotsReelSetUtilityStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SceneObjectContainerList, PaylineContainerUtility, PlayfieldOverlayToDisplayExtension)
    QZ_EACH(QZ_STRATEGY_METHOD, Init, TotalReelSets, TotalReelsPerReelSet, GetPlayfieldIndexFromReelIndex,
            ActivePlayfieldIndexFromPaylineIndex, HasSymbolPlayfieldExtension)
    type.Method("GetSinglePaylineIndex", static_cast<int32_t (Self::*)(int32_t) const>(&Self::GetSinglePaylineIndex));
    type.Method("GetSinglePaylineIndex",
                static_cast<int32_t (Self::*)(int32_t, int32_t) const>(&Self::GetSinglePaylineIndex));
}

void MultiSlotsReelSetUtilityStrategy::Init(int32_t reelCount) {
    if (!SceneObjectContainerList) return;
    for (const auto& container : PaylineContainerUtility)
        if (container) container->Init();
    _reelSets = static_cast<int32_t>(SceneObjectContainerList->SceneObjects.size());
    _reelsPerReelSet = _reelSets > 0 ? reelCount / _reelSets : 0;
}

int32_t MultiSlotsReelSetUtilityStrategy::GetPlayfieldIndexFromReelIndex(int32_t index) const {
    return _reelsPerReelSet > 0 ? index / _reelsPerReelSet : 0;
}

int32_t MultiSlotsReelSetUtilityStrategy::StagePaylineCount() const {
    const auto* metaData = Game().Service<StageController>().CurrentMetaData();
    return metaData && metaData->Paylines ? static_cast<int32_t>(metaData->Paylines->Paylines.size()) : 0;
}

int32_t MultiSlotsReelSetUtilityStrategy::ActivePlayfieldIndexFromPaylineIndex(int32_t index) const {
    int32_t end = 0; // one past the last payline of the playfields so far
    for (int32_t playfield = 0; playfield < _reelSets; ++playfield) {
        const auto at = static_cast<size_t>(playfield);
        if (PaylineContainerUtility.empty())
            end += StagePaylineCount();
        else if (at < PaylineContainerUtility.size() && PaylineContainerUtility[at])
            end += static_cast<int32_t>(PaylineContainerUtility[at]->PaylineList.size());
        else
            return playfield;
        if (index < end) return playfield;
    }
    return 0;
}

int32_t MultiSlotsReelSetUtilityStrategy::GetSinglePaylineIndex(int32_t index) const {
    const int32_t count = StagePaylineCount();
    return count > 0 ? index % count : index;
}

int32_t MultiSlotsReelSetUtilityStrategy::GetSinglePaylineIndex(int32_t playfield, int32_t index) const {
    if (PaylineContainerUtility.empty()) return GetSinglePaylineIndex(index);
    for (const auto& container : PaylineContainerUtility) {
        const auto count = static_cast<int32_t>(container->PaylineList.size());
        if (index < count) break;
        index -= count;
    }
    const auto& own = PaylineContainerUtility.at(static_cast<size_t>(playfield))->PaylineList;
    return index == std::ssize(own) ? index - 1 : index;
}

bool MultiSlotsReelSetUtilityStrategy::HasSymbolPlayfieldExtension(const SlotSymbolStrategy& symbol) const {
    const Words& parts = PlayfieldOverlayToDisplayExtension;
    const std::string& name = symbol.SlotSymbolObject->Name;
    return parts.empty() ||
           std::ranges::any_of(parts, [&](const auto& part) { return name.find(part) != std::string::npos; });
}

} // namespace ZodaDerira2::Strategies
