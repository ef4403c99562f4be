#pragma once
// Celebrates a win that the bet's boost has made larger: shows what the lines paid, what the boost has added, and the
// total. Other wins are celebrated as usual.
//
//     "Celebrate": {"Type": "BoostedPaylinesWinCelebrationStrategy",
//                   "MetaData": {"BoostedCelebrationBundleName": "fruit", "BoostedPaylinesWinCelebrationPathName": "Prefabs/Boosted"}}
//
// The template has a label on each of BaseAndBoostWin/BaseWin/UnboostedWinAmount, BaseAndBoostWin/BoostedWin/
// BoostedWinAmount and TotalWin/TotalWinAmount.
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
