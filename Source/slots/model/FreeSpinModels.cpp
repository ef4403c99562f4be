#include "slots/model/FreeSpinModels.h"

#include "slots/game/SlotGame.h"

#include <numeric>

namespace ZodaDerira2 {

QZ_RECORD(BoostedFreeSpinsInfo, _numFreeSpinsFromStandard, _numFreeSpinsFromBoost, _boostTier)

namespace ModelStrategies {

void AFreeSpinStateModelStrategy::Describe(DescriptionOf<AFreeSpinStateModelStrategy>& type) {
    using Self = AFreeSpinStateModelStrategy;
    type.Base<AModelStrategy>();
    QZ_EACH(QZ_RECORD_FIELD, AmountWonInBatchSoFar, NumRemainingFreeSpins, NumFreeSpins, OriginalTotalFreeSpins,
            RequiredWager, EffectiveSideWager, SampleCompliantFreeSpinWagers, Selection, SymbolConsideredWild)
    type.Property("returnedFreeSpins", &Self::ReturnedFreeSpins);
}
QZ_REPLY(FreeSpinStateModelStrategy, AFreeSpinStateModelStrategy)
QZ_REPLY(BoostedFreeSpinStateModelStrategy, FreeSpinStateModelStrategy, NumFreeSpinsFromStandard, NumFreeSpinsFromBoost,
         BoostTier)
void SuperFreeSpinStateModelStrategy::Describe(DescriptionOf<SuperFreeSpinStateModelStrategy>& type) {
    using Self = SuperFreeSpinStateModelStrategy;
    type.Base<AFreeSpinStateModelStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, NumRemainingSuperSpins, NumSuperSpins)
    type.Property("returnedSuperFreeSpins", &Self::ReturnedSuperFreeSpins);
}
QZ_REPLY(AccumulatedFreeSpinStateModelStrategy, AModelStrategy, FreeSpinAccumulatorSymbols, AccumulatedSymbols)
QZ_REPLY(FreeSpinStageCountModelStrategy, AModelStrategy, CurrentStage, PerStageCounts, LatestCount)
QZ_RECORD(SinglePaylineBasedFreeSpinModel, PaylineIndex, FreeSpins)
QZ_REPLY_AND(ZanbaraPaylineBasedFreeSpinModelStrategy, AModelStrategy, (PaylineIndexToNumFreeSpins),
             (ProcessedPaylineBasedFreeSpinModels))
QZ_REPLY(RespinModelStrategy, AModelStrategy, NumRespins, RequiredWager)
QZ_REPLY(RespinTotalWinningsModelStrategy, AModelStrategy, PossibleRespinTotalWinnings)

static int32_t SumOf(const std::vector<int32_t>& counts) { return std::accumulate(counts.begin(), counts.end(), 0); }

static void AddTo(WritableModel& values, const char* key, int32_t count) {
    values.Set(key, values.Get<int32_t>(key) + count);
}

void AFreeSpinStateModelStrategy::UpdateTotals() const {
    WritableModel& values = Game().Values;
    if (AmountWonInBatchSoFar) values.Set("FreeSpinTotalWinAmount", *AmountWonInBatchSoFar);
    if (const auto returned = ReturnedFreeSpins()) AddTo(values, "FreeSpinsTotal", *returned);
}

void FreeSpinStateModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    UpdateTotals();
    if (const auto returned = ReturnedFreeSpins()) values.Set("FreeSpinsAwarded", *returned);
    if (RequiredWager) values.Set("FreeSpinsRequiredWager", *RequiredWager + EffectiveSideWager.value_or(0));
    if (OriginalTotalFreeSpins && NumRemainingFreeSpins)
        values.Set("FreeSpinsProcessed", SumOf(*OriginalTotalFreeSpins) - *NumRemainingFreeSpins);
}
void FreeSpinStateModelStrategy::ClearData() { Game().Values.Set("FreeSpinsAwarded", 0); }

void BoostedFreeSpinStateModelStrategy::ProcessData() {
    FreeSpinStateModelStrategy::ProcessData();
    WritableModel& values = Game().Values;
    const BoostedFreeSpinsInfo info{NumFreeSpinsFromStandard.value_or(0), NumFreeSpinsFromBoost.value_or(0),
                                    BoostTier.value_or(0)};
    if (NumRemainingFreeSpins) values.Set("FreeSpinsTotal", *NumRemainingFreeSpins);
    if (info._numFreeSpinsFromBoost > 0 && info._numFreeSpinsFromStandard > 0)
        values.Set("FreeSpinsTotal", info._numFreeSpinsFromStandard);
    values.Set("BaseGameBoostedFreeSpins", info);
}

void SuperFreeSpinStateModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    UpdateTotals();
    if (const auto returned = ReturnedSuperFreeSpins())
        values.Set("SuperFreeSpinsTotal", values.Get<int32_t>("NumRemainingSuperSpins") + *returned);
    if (RequiredWager) values.Set("RequiredWager", *RequiredWager);
    if (EffectiveSideWager) values.Set("EffectiveSideWager", *EffectiveSideWager);
}

void AccumulatedFreeSpinStateModelStrategy::ProcessData() {
    if (AccumulatedSymbols)
        Game().Values.Set("AccumulatedSymbols", AccumulatedSymbols->empty() ? 0 : AccumulatedSymbols->front());
}

void FreeSpinStageCountModelStrategy::ProcessData() {
    AddTo(Game().Values, "AccumulatorTotalCount", LatestCount.empty() ? SumOf(PerStageCounts) : LatestCount[0]);
}

void ZanbaraPaylineBasedFreeSpinModelStrategy::ProcessData() {
    ProcessedPaylineBasedFreeSpinModels.clear();
    for (const auto& pair : PaylineIndexToNumFreeSpins)
        if (pair.size() > 1) ProcessedPaylineBasedFreeSpinModels.push_back({pair[0], pair[1]});
}

void RespinModelStrategy::ProcessData() {
    if (NumRespins) {
        AddTo(Game().Values, "RespinsTotal", *NumRespins);
        Game().Values.Set("RespinsAwarded", *NumRespins);
    }
    if (RequiredWager) Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER_ATOMIC, *RequiredWager);
}
void RespinModelStrategy::ClearData() { Game().Values.Set("RespinsAwarded", 0); }

void RespinTotalWinningsModelStrategy::ProcessData() {
    if (!PossibleRespinTotalWinnings.empty()) Game().Values.Set("RespinTotalWinnings", PossibleRespinTotalWinnings[0]);
}

} // namespace ModelStrategies
} // namespace ZodaDerira2
