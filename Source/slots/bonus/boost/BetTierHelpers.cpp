#include "slots/bonus/boost/BetTierHelpers.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BetTierWritableModelHelper, AViewStrategy, (WritableModelName),
            (GetBetTierId, GetBetTierInfo, SetBetTierInfo))
QZ_STRATEGY(FreeSpinsBetTierWritableModelHelper, BetTierWritableModelHelper,
            (BoostedFreeSpinsWritableModel, OneBasedIndex), ())
QZ_STRATEGY(BoostedFreeSpinsWritableModelHelper, AViewStrategy, (WritableModelName),
            (GetBoostedFreeSpinsInfo, SetBoostedFreeSpinsInfo, GetBoostTier, GetNumFreeSpinsFromStandard,
             GetNumFreeSpinsFromBoost))
QZ_STRATEGY(BetTierExtractor, AViewStrategy, (BetTierWritableModel, DebugOutput), (SetBetTierInfo))

std::optional<BetTierInfo> BetTierWritableModelHelper::GetBetTierInfo() const {
    const Value* tier = Values().Find(WritableModelName);
    return tier && tier->Is<BetTierInfo>() ? std::optional(tier->As<BetTierInfo>()) : std::nullopt;
}

int32_t FreeSpinsBetTierWritableModelHelper::GetBetTierId() {
    const int32_t tier = BoostedFreeSpinsWritableModel->GetBoostTier();
    return OneBasedIndex && tier > 0 ? tier - 1 : tier;
}

void BetTierExtractor::FinalizeStrategy() {
    On(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, &BetTierExtractor::Handle_OnCurrentTierChanged);
    DispatchEvent(CoreEvents::BETBOOSTER_BROADCASTTIERS);
}

void BetTierExtractor::Handle_OnCurrentTierChanged(const Value& data) {
    if (data.Is<BetTierInfo>()) SetBetTierInfo(data.As<BetTierInfo>());
}
void BetTierExtractor::SetBetTierInfo(const BetTierInfo& tier) {
    if (BetTierWritableModel) BetTierWritableModel->SetBetTierInfo(tier);
}

} // namespace ZodaDerira2::Strategies
