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

template<class T> static std::optional<T> ReadAs(const WritableModel& values, const std::string& name) {
    const Value* value = values.Find(name);
    return value && value->Is<T>() ? std::optional(value->As<T>()) : std::nullopt;
}

std::optional<BetTierInfo> BetTierWritableModelHelper::GetBetTierInfo() const {
    return ReadAs<BetTierInfo>(Values(), WritableModelName);
}
std::optional<BoostedFreeSpinsInfo> BoostedFreeSpinsWritableModelHelper::GetBoostedFreeSpinsInfo() const {
    return ReadAs<BoostedFreeSpinsInfo>(Values(), WritableModelName);
}

int32_t FreeSpinsBetTierWritableModelHelper::GetBetTierId() {
    const int32_t tier = BoostedFreeSpinsWritableModel ? BoostedFreeSpinsWritableModel->GetBoostTier() : 0;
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
