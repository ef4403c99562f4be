#include "slots/bonus/boost/BoostedReelStripManager.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BoostedReelStripManager, AViewStrategy, (BetTierWritableModel, ReelSetStrategy, ReelStripMap),
            (UpdateActiveReelStrip), "DebugOutput")

void BoostedReelStripManager::UpdateActiveReelStrip() {
    if (!BetTierWritableModel || !ReelSetStrategy) return;
    const std::string* strip = ReelStripMap.Find(std::to_string(BetTierWritableModel->GetBetTierId()));
    if (strip && *strip != ReelSetStrategy->ActiveReel) ReelSetStrategy->ChangeActiveReelStrip({*strip});
}

} // namespace ZodaDerira2::Strategies
