#include "slots/model/BetModels.h"

#include "runtime/text/Strings.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_RECORD(BetTierInfo, _minBet, _tierId, _unlockLevel, _maxWinAmount, _featureKeys)

std::string BetTierInfo::ToString() const { return Format("[BetTierInfo] minBet:{0} tierId:{1}", _minBet, _tierId); }

namespace ModelStrategies {

QZ_RECORD(BoostTierData, GameId, Tier, MinPaylineWager, MinTotalWager, CostToPlay, MaxWinMultiplier, Description)
QZ_RECORD(ChargeTierAvailableFullWagersDTO, FullWager, ChargeTier)
QZ_RECORD(ChargeTierDTO, MinimumFullWager, ChargeTier)
QZ_RECORD(ChargeInfoDTO, GameName, AvailableFullWagers, ChargeTiers)
QZ_REPLY(BoostTierModelStrategy, AModelStrategy, BetBoostTierInfos)
QZ_REPLY(ChargeTierModelStrategy, AModelStrategy, ChargeInfoDTO)
QZ_REPLY(CostDescriptionModelStrategy, AModelStrategy, CostToPlay, PaylineCount, CostPerPayline, SideWager)
QZ_REPLY(BonusAccumulatorModelStrategy, AModelStrategy, BonusAccumulator)
QZ_COMPONENT_WITH_METHODS(BonusAccumulatorOnUpdateModelStrategy, AModelStrategy, (BonusAccumulatorOnUpdate), (Clear))
QZ_REPLY(AccumulationPerBonusSymbolStrategy, AModelStrategy, AccumulationPerBonusSymbol)

void BoostTierModelStrategy::ProcessData() {
    std::vector<BetTierInfo> tiers;
    Words texts;
    for (const BoostTierData& tier : BetBoostTierInfos) {
        tiers.push_back({._minBet = tier.MinTotalWager,
                         ._tierId = tier.Tier - 1,
                         ._maxWinAmount = static_cast<float>(tier.MaxWinMultiplier),
                         ._featureKeys = {tier.Description}});
        const auto parts = Split(tier.Description, '_');
        texts.emplace_back(parts.size() > 1 ? parts[1] : parts[0]);
    }
    Game().Events->DispatchEvent(CoreEvents::BETBOOSTER_SETTIERS, tiers);
    Game().Values.Set("TierDescriptions", texts);
}

void ChargeTierModelStrategy::ProcessData() {
    if (!ChargeInfoDTO) return;
    std::vector<int64_t> wagers, tiers;
    for (const auto& wager : ChargeInfoDTO->AvailableFullWagers) wagers.push_back(wager.FullWager);
    for (const auto& tier : ChargeInfoDTO->ChargeTiers) tiers.push_back(tier.MinimumFullWager);
    Game().Values.Set("ChargeTierAvaiableFullWagers", wagers);
    Game().Values.Set("ChargeTiers", tiers);
}

void CostDescriptionModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    values.Set("CostDescription_Exists", true);
    values.Set("CostToPlay", int64_t{CostToPlay});
    values.Set("PaylineCount", int64_t{PaylineCount});
    values.Set("CostPerPayline", int64_t{CostPerPayline});
    values.Set("SideWager", int64_t{SideWager});
}

} // namespace ModelStrategies
} // namespace ZodaDerira2
