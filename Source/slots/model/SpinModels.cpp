#include "slots/model/SpinModels.h"

#include "slots/game/SlotGame.h"

namespace ZodaDerira2::ModelStrategies {

QZ_REPLY(SpinModelStrategy, AModelStrategy, ReelIndex, ReelsBySymbolIndex, SpinResultPaddingBefore,
         SpinResultPaddingAfter, FinalReelsBySymbolIndex, TotalPayout)
QZ_REPLY(IndependentReelsSpinModelStrategy, SpinModelStrategy)
QZ_REPLY(RecoveryReelsModelStrategy, AModelStrategy, RecoveryReelsBySymbolIndex, RecoverySpinResultPaddingBefore,
         RecoverySpinResultPaddingAfter)
QZ_REPLY(SpinMetaDataModelStrategy, AModelStrategy, SymbolsAtIndexPosition, WinCelebrationThresholds,
         ValidPaylineWagers, ValidFullWagersAndBoostTiers, perGameBetBoostTierInfoDTO)
QZ_RECORD(WinThreshold, Level, Max)
QZ_RECORD(CelebrationThreshHolds, Entries)
QZ_RECORD(BoostWagerTier, ValidFullWager, BoostTier)
QZ_RECORD(PerGameBetBoostTierInfo, ValidFullWagerPerBoostTiers, UseFullWagerRequest, Variant)

void SpinModelStrategy::ProcessData() {
    if (TotalPayout)
        Game().Values.Set("TotalPayout", *TotalPayout);
    else
        TotalPayout = Game().Values.Get<int64_t>("TotalPayout");
}

void IndependentReelsSpinModelStrategy::ProcessData() {
    SpinModelStrategy::ProcessData();
    const SymbolColumns columns = std::exchange(ReelsBySymbolIndex, {});
    for (size_t row = 0; !columns.empty() && row < columns[0].size(); ++row)
        for (const auto& column : columns) ReelsBySymbolIndex.push_back({column.at(row)});
}

void SpinMetaDataModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    values.Set("SymbolsAtIndexPosition", SymbolsAtIndexPosition.empty() ? Value() : Value(SymbolsAtIndexPosition));
    if (!ValidPaylineWagers.empty()) values.Set("ValidPaylineWagers", ValidPaylineWagers);
    if (perGameBetBoostTierInfoDTO && !perGameBetBoostTierInfoDTO->ValidFullWagerPerBoostTiers.empty()) {
        const PerGameBetBoostTierInfo& info = *perGameBetBoostTierInfoDTO;
        std::vector<std::vector<int64_t>> wagers;
        int32_t highest = 1;
        for (const BoostWagerTier& tier : info.ValidFullWagerPerBoostTiers) {
            wagers.push_back({tier.ValidFullWager, tier.BoostTier});
            highest = std::max(highest, tier.BoostTier);
        }
        values.Set("UseFullWagerRequest", info.UseFullWagerRequest);
        values.Set("BoostTiersActive", highest > 1);
        values.Set("ValidPaylineWagersFull", wagers);
        values.Set("Variant", info.Variant);
    }
    if (WinCelebrationThresholds) values.Set("WinCelebrationThresholds", *WinCelebrationThresholds);
}

WinLevel GetEntryForWin(const CelebrationThreshHolds& thresholds, int64_t winAmount, int32_t totalLines) {
    static const std::vector<WinThreshold> cUsual{{"SMALL", 99}, {"MEDIUM", 499}, {"HUGE", 999}, {"EPIC", 9999999}};
    const auto& entries = thresholds.Entries.empty() ? cUsual : thresholds.Entries;
    const int64_t lines = totalLines == 0 ? 1 : totalLines;
    int64_t lowest = std::numeric_limits<int64_t>::max();
    size_t chosen = 0;
    for (size_t i = 0; i < entries.size(); ++i) {
        // `limit` is rounded down. A win that equals `limit` is still below the exact limit if there is a remainder.
        const int64_t limit = entries[i].Max / lines;
        const bool isBelow = winAmount < limit || (winAmount == limit && entries[i].Max % lines != 0);
        if (!isBelow || limit >= lowest) continue;
        lowest = limit;
        chosen = i;
    }
    return {static_cast<int32_t>(chosen) + 1, entries[chosen]};
}

} // namespace ZodaDerira2::ModelStrategies
