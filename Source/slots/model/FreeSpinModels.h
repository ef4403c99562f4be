#pragma once
// Models for free spins and respins. They store most of their data in the machine's values:
//     "FreeSpinsAwarded", "RespinsAwarded"                         from the latest reply only
//     "FreeSpinsTotal", "RespinsTotal", "AccumulatorTotalCount"    accumulated until they are reset
//     "FreeSpinsProcessed", "FreeSpinTotalWinAmount", "FreeSpinsRequiredWager", "RespinTotalWinnings" …
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2 {

struct BoostedFreeSpinsInfo { // stored as the value "BaseGameBoostedFreeSpins"
    static void Describe(DescriptionOf<BoostedFreeSpinsInfo>& type);
    int32_t _numFreeSpinsFromStandard = 0, _numFreeSpinsFromBoost = 0, _boostTier = 0;
    bool operator==(const BoostedFreeSpinsInfo&) const = default;
};

namespace ModelStrategies {

// Base class of the models for free spins and super free spins.
class AFreeSpinStateModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<AFreeSpinStateModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    std::optional<int32_t> ReturnedFreeSpins() const {
        return NumRemainingFreeSpins ? NumRemainingFreeSpins : NumFreeSpins;
    }

    std::optional<int64_t> AmountWonInBatchSoFar;
    std::optional<int32_t> NumRemainingFreeSpins, NumFreeSpins; // spins that are left, and spins awarded by this reply
    std::optional<std::vector<int32_t>> OriginalTotalFreeSpins; // number of spins in each award
    std::optional<int64_t> RequiredWager, EffectiveSideWager;
    std::vector<int64_t> SampleCompliantFreeSpinWagers;
    std::string Selection, SymbolConsideredWild;

protected:
    void UpdateTotals() const;
};

class FreeSpinStateModelStrategy : public AFreeSpinStateModelStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinStateModelStrategy>& type);
    void ProcessData() override;
    void ClearData() override;
};

class BoostedFreeSpinStateModelStrategy final : public FreeSpinStateModelStrategy {
public:
    static void Describe(DescriptionOf<BoostedFreeSpinStateModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> NumFreeSpinsFromStandard, NumFreeSpinsFromBoost, BoostTier;
};

class SuperFreeSpinStateModelStrategy final : public AFreeSpinStateModelStrategy {
public:
    static void Describe(DescriptionOf<SuperFreeSpinStateModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> ReturnedSuperFreeSpins() const {
        return NumRemainingSuperSpins ? NumRemainingSuperSpins : NumSuperSpins;
    }
    std::optional<int32_t> NumRemainingSuperSpins, NumSuperSpins;
};

class AccumulatedFreeSpinStateModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<AccumulatedFreeSpinStateModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> FreeSpinAccumulatorSymbols;
    std::optional<std::vector<int32_t>> AccumulatedSymbols;
};

class FreeSpinStageCountModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinStageCountModelStrategy>& type);
    void ProcessData() override;
    std::optional<int32_t> CurrentStage;
    std::vector<int32_t> PerStageCounts, LatestCount;
};

struct SinglePaylineBasedFreeSpinModel {
    static void Describe(DescriptionOf<SinglePaylineBasedFreeSpinModel>& type);
    int32_t PaylineIndex = 0, FreeSpins = 0;
};
class ZanbaraPaylineBasedFreeSpinModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ZanbaraPaylineBasedFreeSpinModelStrategy>& type);
    void ProcessData() override;
    std::vector<std::vector<int32_t>> PaylineIndexToNumFreeSpins;
    std::vector<SinglePaylineBasedFreeSpinModel> ProcessedPaylineBasedFreeSpinModels;
};

class RespinModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<RespinModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    void ClearData() override;
    std::optional<int32_t> NumRespins, RequiredWager; // RequiredWager becomes the current bet
};

class RespinTotalWinningsModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<RespinTotalWinningsModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<int64_t> PossibleRespinTotalWinnings;
};

} // namespace ModelStrategies
} // namespace ZodaDerira2
