#pragma once
// Puts a badge of the current tier on the symbols that the bet boost has added. The reply's "BoostSubSymbolOverlay"
// contains a number for each reel and row, which is 0 if there is no badge.
//
//     "Boost": {"Type": "BetBoosterAdapterStrategy", "Strategies": {"SubSymbolAllocatorAdapter": "Allocator"},
//               "MetaData": {"SymbolPaths": ["Prefabs/Tier1", "Prefabs/Tier2", "Prefabs/Tier3"]}},
//     "BoostBadge": {"Type": "BetBoosterOverlaySubStrategy", "Strategies": {"BetBoosterAdapter": "Boost"}}
//                                                  // among the CommonSubStrategies of the symbols
//     "wait Boost PlaySubsymbolCelebration"        // after a spin whose win the boost has increased
//
// See symbols/SubSymbolAdapterStrategy.h for the features common to all sub-symbols.
#include "slots/symbols/SubSymbolAdapterStrategy.h"

namespace ZodaDerira2::Strategies {

class BetBoosterAdapterStrategy final : public SubSymbolAdapterStrategy {
public:
    static void Describe(DescriptionOf<BetBoosterAdapterStrategy>& type);
    void Created() override { BundleNameForAssets = Game().Name; }
    void FinalizeStrategy() override;

private:
    std::optional<NumberRows> ReadLookIndexes() override;
    std::vector<Ref<SceneObject>> LooksToUse() const override { return {LookOfTier()}; }
    Ref<SceneObject> LookOfTier() const; // null for a tier without a look

    void OnCurrentBetTierChange(const Value& data);
    Routine PlaySubsymbolCelebration();

    float SubsymbolCelebrationTime = 2;
    int32_t _tier = -1; // -1: unknown, so there are no badges
    // The last model that was shown. The game keeps a model until a reply contains a new one.
    Ref<BoostSubsymbolSpinModelStrategy> _lastModel;
};

class BetBoosterOverlaySubStrategy final : public SubSymbolOverlayStrategy {
public:
    static void Describe(DescriptionOf<BetBoosterOverlaySubStrategy>& type);
};

} // namespace ZodaDerira2::Strategies
