#pragma once
// Helpers that return the tier on which a boosted feature depends: the tier of the current bet or, during free spins,
// the tier of the bet that won them. A feature's configuration names the helper to use.
//
//     "Tier":  {"Type": "BetTierWritableModelHelper"}
//     "Keep":  {"Type": "BetTierExtractor", "Strategies": {"BetTierWritableModel": "Tier"}}      updates "Tier"
//     "Won":   {"Type": "BoostedFreeSpinsWritableModelHelper"}
//     "Tier":  {"Type": "FreeSpinsBetTierWritableModelHelper", "Strategies": {"BoostedFreeSpinsWritableModel": "Won"}}
//
//     Effects.at(BetTier->GetBetTierId())
//     Tier:GetBetTierId()                                -- in scripts
#include "slots/model/BetModels.h"
#include "slots/model/FreeSpinModels.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

// Returns how many chips the boost added to the last spin's "TotalPayout", or 0 if there is no "UnboostedPayout".
inline int64_t WonByBoost(const WritableModel& values) {
    const Value* unboosted = values.Find("UnboostedPayout");
    if (!unboosted || unboosted->IsEmpty()) return 0;
    return std::max<int64_t>(0, values.GetAsLong("TotalPayout") - values.GetAsLong("UnboostedPayout"));
}

class BetTierWritableModelHelper : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BetTierWritableModelHelper>& type);

    virtual int32_t GetBetTierId() { return GetBetTierInfo().value_or(BetTierInfo())._tierId; } // 0: no boost
    std::optional<BetTierInfo> GetBetTierInfo() const;
    void SetBetTierInfo(const BetTierInfo& tier) { Values().Set(WritableModelName, tier); }

private:
    std::string WritableModelName = "BaseGameBetTier";
};
inline int32_t TierOf(const Handle<BetTierWritableModelHelper>& helper) { return helper ? helper->GetBetTierId() : 0; }

class BoostedFreeSpinsWritableModelHelper final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BoostedFreeSpinsWritableModelHelper>& type);

    std::optional<BoostedFreeSpinsInfo> GetBoostedFreeSpinsInfo() const; // empty if no free spins were won
    void SetBoostedFreeSpinsInfo(const BoostedFreeSpinsInfo& info) { Values().Set(WritableModelName, info); }
    int32_t GetBoostTier() const { return InfoOrZeros()._boostTier; }
    int32_t GetNumFreeSpinsFromStandard() const { return InfoOrZeros()._numFreeSpinsFromStandard; }
    int32_t GetNumFreeSpinsFromBoost() const { return InfoOrZeros()._numFreeSpinsFromBoost; }

private:
    BoostedFreeSpinsInfo InfoOrZeros() const { return GetBoostedFreeSpinsInfo().value_or(BoostedFreeSpinsInfo()); }
    std::string WritableModelName = "BaseGameBoostedFreeSpins";
};

class FreeSpinsBetTierWritableModelHelper final : public BetTierWritableModelHelper {
public:
    static void Describe(DescriptionOf<FreeSpinsBetTierWritableModelHelper>& type);
    int32_t GetBetTierId() override;

private:
    Handle<BoostedFreeSpinsWritableModelHelper> BoostedFreeSpinsWritableModel;
    bool OneBasedIndex = true; // whether the host counts tiers from 1; GetBetTierId() counts from 0
};

class BetTierExtractor final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BetTierExtractor>& type);
    void FinalizeStrategy() override;

private:
    void SetBetTierInfo(const BetTierInfo& tier);
    void Handle_OnCurrentTierChanged(const Value& data);
    Handle<BetTierWritableModelHelper> BetTierWritableModel;
    bool DebugOutput = false; // has no effect
};

} // namespace ZodaDerira2::Strategies
