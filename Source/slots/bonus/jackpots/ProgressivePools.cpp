#include "runtime/types/Describe.h"
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(ProgressivePoolType, FixedReset, MultiplyResetOnly, MultiplyResetAndIncrement, NTier)
QZ_RECORD(ProgressiveWinnerData, IsAnonymous, FirstName, LastName, FacebookId, WinAmount, CreatedDate)
QZ_RECORD(ProgressivePoolStateData, Jackpot, ResetBaseValue, ResetBaseValueByBetTiers, IncrementPool, PoolType,
          IsStandalonePool, LifetimeWinAmount, LifetimeWinCount, LastWinners, IsCurrentPlayerWinning, isTQNProgressive)

bool ProgressiveWinnerData::ValueEquals(const ProgressiveWinnerData& other) const {
    const auto values = [](const ProgressiveWinnerData& winner) {
        return std::tie(winner.IsAnonymous, winner.FirstName, winner.LastName, winner.FacebookId, winner.WinAmount,
                        winner.CreatedDate);
    };
    return values(*this) == values(other);
}

std::vector<Ref<IProgressivePool>> OpenPools(const Ref<IProgressivesMetaModel>& meta,
                                             const ProgressivesStateData& state) {
    std::vector<Ref<IProgressivePool>> pools;
    if (!meta) return pools;
    meta->UpdateProgressiveState(state, true);
    for (const auto& [id, pool] : state)
        if (const auto model = meta->GetProgressivePoolModel(id)) pools.push_back(model);
    return pools;
}

} // namespace ZodaDerira2
