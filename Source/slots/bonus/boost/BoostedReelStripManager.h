#pragma once
// Changes the symbols on the reels depending on the tier of the bet.
//
//     "Strips": {"Type": "BoostedReelStripManager", "Strategies": {"BetTierWritableModel": "Tier", "ReelSetStrategy": "Reels"},
//                "MetaData": {"ReelStripMap": {"0": "Reels", "1": "WilderReels"}}}  // by tier; others have no effect
//     "call Strips UpdateActiveReelStrip"                                           // before each spin
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class BoostedReelStripManager final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostedReelStripManager>& type);

private:
    void UpdateActiveReelStrip();

    Handle<BetTierWritableModelHelper> BetTierWritableModel;
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
    Dictionary<std::string, std::string> ReelStripMap;
};

} // namespace ZodaDerira2::Strategies
