#pragma once
// Rewards players with chips and diamonds for returning every day. The next reward is ready 24 hours after the last
// claim. Claiming the reward within 48 hours continues the streak. The reward is multiplied by the streak's bonus.
//
//     "daily_rewards_config": {"feature_requirement": {"exp": "Sim.Player.Level >= 2"}, "initial_delay": "1h",
//         "chip_loot_array": "[500, 600, 700]", "chip_loot": {…}, "diamond_loot_array": [1, 2], "diamond_loot": {…},
//         "streaks": ["streak_bonus.none", "streak_bonus.day_2"], "bonus_chips_per_star_level": "[0, 50, 100]"}
//
//     if (sim->DailyRewards()->ReadyToCollect()) Show(sim->DailyRewards()->GetCollectReport());
//
// Expressions in the loot tables are evaluated in a DailyRewardsContext (LootContexts.h).
#include "game/MetaSimObject.h"
#include "game/ProtoRequirement.h"
#include "game/commands/SimCommand.h"
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoDailyStreakBonus final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoDailyStreakBonus>& type);

    Ref<LocalizedString> FriendlyDescription;
    FixedPointNumber BonusMultiplier;
};

class ProtoDailyRewardConfig final : public ProtoObject {
public:
    using Amounts = Ref<Express::CompiledExpression<MetaSimContext, Array<int32_t>>>;

    static void Describe(DescriptionOf<ProtoDailyRewardConfig>& type);
    void Validate(IValidationServices& services) override;

    Array<int32_t> GetChipDripBase(const Ref<MetaSimulation>& sim) const; // amounts by player level
    // Returns the bonus for the player's total number of stars plus `levelIterAdjustment`.
    int32_t GetStarLevelBonusChips(const Ref<MetaSimulation>& sim, int32_t levelIterAdjustment) const;

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    Ref<LocalizedString> NotificationMessage;
    TimeSpan InitialDelay; // the delay before the first reward
    Array<int64_t> DiamondLootArray;
    Ref<LootTable<DailyRewardsContext>> ChipTable, DiamondTable;
    Array<ProtoRef<ProtoDailyStreakBonus>> Streaks; // the first entry applies without a streak

private:
    Amounts _chipLootArray, _bonusChipsPerStarLevel;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// A preview of the next reward.
struct DailyRewardsReport {
    std::vector<GeneratedLoot> Awards; // empty until the reward is ready
    int32_t StarLevelChipsBonus = 0;
    ProtoRef<ProtoDailyStreakBonus> StreakBonusRef;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim {

class DailyRewards final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<DailyRewards>& type);

    Ref<ProtoDailyRewardConfig> Proto() const;
    bool HasBeenEnabled() const { return InitialClaimDelayTime != DateTime(); }
    bool CheckIsFeatureAvailable() const;
    DateTime NextCollectionTime() const { return LastCollectedTime.ToDateTime() + TimeSpan::FromDays(1); }
    SimTimeSpan TimeRemaining() const; // negative once the reward is ready
    std::string NextRewardNotificationMessage() const { return TextOf(Proto()->NotificationMessage); }
    bool ReadyToCollect() const;
    DailyRewardsReport GetCollectReport() const;
    bool IsStreakLost(DateTime now) const { return now - NextCollectionTime() >= TimeSpan::FromDays(1); }
    int32_t NextStreak() const; // the streak after claiming now; 0 if a new streak starts

    void SetInitialClaimDelayTime(); // must be called when the feature becomes available
    void Claim();

    DateTime InitialClaimDelayTime; // the earliest time of the first claim
    int32_t NumConsecutiveCollections = 0;
    SimTime LastCollectedTime;

private:
    ProtoRef<ProtoDailyStreakBonus> StreakBonus(int32_t streak) const;
    Ref<DailyRewardsContext> MakeContext(size_t levelCount) const; // `levelCount`: number of player levels with amounts
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

class EnableDailyRewardsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<EnableDailyRewardsCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

class ClaimDailyRewardCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClaimDailyRewardCmd>& type);
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
