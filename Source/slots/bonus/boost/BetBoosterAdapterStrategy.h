#pragma once
// Puts a badge of the current tier on the symbols that the bet boost has brought. The reply's "BoostSubSymbolOverlay"
// says where they are: for each reel and row a count, 0 for none.
//
//     "Boost": {"Type": "BetBoosterAdapterStrategy", "Strategies": {"SubSymbolAllocatorAdapter": "Allocator"},
//               "MetaData": {"SymbolPaths": ["Prefabs/Tier1", "Prefabs/Tier2", "Prefabs/Tier3"]}},
//     "BoostBadge": {"Type": "BetBoosterOverlaySubStrategy", "Strategies": {"BetBoosterAdapter": "Boost"}}
//                                                  // among the CommonSubStrategies of the symbols
//     "wait Boost PlaySubsymbolCelebration"        // after a spin that the boost has made worth more
//
// Everything else is as for other sub-symbols: symbols/SubSymbolAdapterStrategy.h.
#include "slots/symbols/SubSymbolAdapterStrategy.h"

namespace ZodaDerira2::Strategies {

class BetBoosterAdapterStrategy final : public SubSymbolAdapterStrategy {
public:
    static void Describe(DescriptionOf<BetBoosterAdapterStrategy>& type);
    void Created() override { BundleNameForAssets = Game().Name; }
    void FinalizeStrategy() override;

private:
    std::optional<NumberRows> PlacesInReply() override;
    std::vector<Ref<SceneObject>> LooksToUse() const override { return {LookOfTier()}; }
    Ref<SceneObject> LookOfTier() const; // null for a tier without one

    void OnCurrentBetTierChange(const Value& data);
    Routine PlaySubsymbolCelebration();

    float SubsymbolCelebrationTime = 2;
    int32_t _tier = -1;                         // unknown: then there are no badges
    Ref<BoostSubsymbolSpinModelStrategy> _last; // the last model shown; the game keeps it until a reply has a new one
};

class BetBoosterOverlaySubStrategy final : public SubSymbolOverlayStrategy {
public:
    static void Describe(DescriptionOf<BetBoosterOverlaySubStrategy>& type);
};

} // namespace ZodaDerira2::Strategies
