#pragma once
// Celebrates wins that the bet boost has increased: shows the payout of the lines, the amount added by the boost, and
// the total. Other wins are celebrated as usual.
//
//     "Celebrate": {"Type": "BoostedPaylinesWinCelebrationStrategy",
//                   "MetaData": {"BoostedCelebrationBundleName": "fruit", "BoostedPaylinesWinCelebrationPathName": "Prefabs/Boosted"}}
//
// The template has Labels on the objects BaseAndBoostWin/BaseWin/UnboostedWinAmount,
// BaseAndBoostWin/BoostedWin/BoostedWinAmount and TotalWin/TotalWinAmount.
#include "slots/wins/WinCelebrationStrategies.h"

namespace ZodaDerira2::Strategies {

class BoostedPaylinesWinCelebrationStrategy final : public WinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<BoostedPaylinesWinCelebrationStrategy>& type);
    Routine Play() override;

private:
    Routine PlayBoosted(int64_t total, int64_t boost);

    float BoostedPaylinesWinCelebrationLength = 7.25f;
    std::string BoostedCelebrationBundleName = "main",
                BoostedPaylinesWinCelebrationPathName =
                    "prefabs/slots/boostedPaylinesWinCelebration/boostedPaylinesWinCelebration";
};

} // namespace ZodaDerira2::Strategies
