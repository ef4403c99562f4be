#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BetTierWritableModelHelper, AViewStrategy, (WritableModelName), ())
QZ_STRATEGY(FreeSpinsBetTierWritableModelHelper, BetTierWritableModelHelper,
            (BoostedFreeSpinsWritableModel, OneBasedIndex), ())
QZ_STRATEGY(BoostedFreeSpinsWritableModelHelper, AViewStrategy, (WritableModelName), ())
QZ_STRATEGY(BetTierExtractor, AViewStrategy, (BetTierWritableModel, DebugOutput), ())

std::optional<BetTierInfo> BetTierWritableModelHelper::GetBetTierInfo() const {
    const Value* tier = Values().Find(WritableModelName);
    return tier && tier->Is<BetTierInfo>() ? std::optional(tier->As<BetTierInfo>()) : std::nullopt;
}

int32_t FreeSpinsBetTierWritableModelHelper::GetBetTierId() {
    const int32_t tier = BoostedFreeSpinsWritableModel->GetBoostedFreeSpinsInfo()._boostTier;
    return OneBasedIndex && tier > 0 ? tier - 1 : tier;
}

void BetTierExtractor::FinalizeStrategy() {
    On(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, &BetTierExtractor::Handle_OnCurrentTierChanged);
    DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS);
}

void BetTierExtractor::Handle_OnCurrentTierChanged(const Value& data) {
    if (data.Is<BetTierInfo>() && BetTierWritableModel) BetTierWritableModel->SetBetTierInfo(data.As<BetTierInfo>());
}

} // namespace ZodaDerira2::Strategies
