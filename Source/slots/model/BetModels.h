#pragma once
// Models for the cost of a spin and for the bets that unlock additional features of a machine. WagerController builds
// its list of bets from the values that these models set.
#include "runtime/numbers/Decimal.h"
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2 {

struct BetTierInfo { // sent as a list with the event BETBOOSTER_SETTIERS
    static void Describe(DescriptionOf<BetTierInfo>& type);
    int64_t _minBet = 0;
    int32_t _tierId = 0; // 0: no boost; the host counts tiers from 1
    int32_t _unlockLevel = 0;
    float _maxWinAmount = 0;
    std::vector<std::string> _featureKeys;
    bool operator==(const BetTierInfo&) const = default;
    std::string ToString() const; // for logs and scripts
};

namespace ModelStrategies {

struct BoostTierData {
    static void Describe(DescriptionOf<BoostTierData>& type);
    std::string GameId;
    int32_t Tier = 0;
    int64_t MinPaylineWager = 0, MinTotalWager = 0, CostToPlay = 0, MaxWinMultiplier = 0;
    std::string Description; // "TIER_Gold_2" is shown as "Gold"; text without "_" is shown unchanged
};
class BoostTierModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<BoostTierModelStrategy>& type);
    void ProcessData() override; // sets the value "TierDescriptions"
    std::vector<BoostTierData> BetBoostTierInfos;
};

struct ChargeTierAvailableFullWagersDTO {
    static void Describe(DescriptionOf<ChargeTierAvailableFullWagersDTO>& type);
    int64_t FullWager = 0, ChargeTier = 0;
};
struct ChargeTierDTO {
    static void Describe(DescriptionOf<ChargeTierDTO>& type);
    int64_t MinimumFullWager = 0;
    int32_t ChargeTier = 0;
};
struct ChargeInfoDTO {
    static void Describe(DescriptionOf<ChargeInfoDTO>& type);
    std::string GameName;
    std::vector<ChargeTierAvailableFullWagersDTO> AvailableFullWagers;
    std::vector<ChargeTierDTO> ChargeTiers;
};
class ChargeTierModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ChargeTierModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override; // sets the values "ChargeTierAvaiableFullWagers" and "ChargeTiers"
    std::optional<ModelStrategies::ChargeInfoDTO> ChargeInfoDTO;
};

class CostDescriptionModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<CostDescriptionModelStrategy>& type);
    void ProcessData() override; // sets a value for each member, and "CostDescription_Exists"
    int32_t CostToPlay = 0, PaylineCount = 0, CostPerPayline = 0, SideWager = 0;
};

class BonusAccumulatorModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<BonusAccumulatorModelStrategy>& type);
    std::optional<Decimal> BonusAccumulator; // omitted by some replies
};
class BonusAccumulatorOnUpdateModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<BonusAccumulatorOnUpdateModelStrategy>& type);
    void Clear() { BonusAccumulatorOnUpdate.clear(); }
    std::vector<Decimal> BonusAccumulatorOnUpdate; // cleared by the code that shows these amounts
};
class AccumulationPerBonusSymbolStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<AccumulationPerBonusSymbolStrategy>& type);
    Decimal AccumulationPerBonusSymbol;
};

} // namespace ModelStrategies
} // namespace ZodaDerira2
