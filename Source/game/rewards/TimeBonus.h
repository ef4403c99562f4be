#pragma once
// A chip bonus that the player can collect every few hours.
//
//     "time_bonus_config": {"feature_requirement": {"exp": "Sim.Player.Level >= 2"}, "cooldown_time": "2h",
//         "chip_loot_array": "[100, 150]", "chip_loot": {…}, "bonus_chips_per_star_level": [0, 25, 50]}
#include "game/MetaSimObject.h"
#include "game/ProtoRequirement.h"
#include "game/commands/SimCommand.h"
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoTimeBonusConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTimeBonusConfig>& type);
    void Validate(IValidationServices& services) override;

    Array<int32_t> GetChipDripBase(const Ref<MetaSimulation>& sim) const; // amounts by player level

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    Ref<LocalizedString> NotificationMessage, FriendlyReturnMessage;
    Ref<LootTable<DailyRewardsContext>> ChipTable;
    TimeSpan CooldownTime = TimeSpan::FromHours(2);
    Array<int32_t> BonusChipsPerStarLevel;

private:
    Ref<Express::CompiledExpression<MetaSimContext, Array<int32_t>>> _chipLootArray;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

class TimeBonus final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<TimeBonus>& type);

    Ref<ProtoTimeBonusConfig> Proto() const;
    DateTime NextCollectionTime() const { return LastCollectedTime.ToDateTime() + Proto()->CooldownTime; }
    SimTimeSpan TimeRemaining() const; // negative once the bonus is ready
    bool IsFeatureAvailable() const;
    bool ReadyToCollect() const { return TimeRemaining() < TimeSpan() && IsFeatureAvailable(); }

    void Claim();
    void ResetTimer() { LastCollectedTime = {}; }

    std::vector<GeneratedLoot> LootGranted; // the loot from the last claim
    SimTime LastCollectedTime;
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

class ClaimTimeBonusCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClaimTimeBonusCmd>& type);
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;
};

class DEBUG_ResetClaimBonusTimerCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_ResetClaimBonusTimerCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
