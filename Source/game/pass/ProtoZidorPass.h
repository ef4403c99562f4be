#pragma once
// A season pass: rewards for the points that a player collects while it runs. Each milestone has one reward for
// everybody, and one for players who bought the golden pass. After the last milestone, the bonus bank continues without
// end: each tier takes more points than the one before, and gives more.
//
//     "zidor_pass": {"spring": {"pass_point_resource": "resources.pass_point",
//         "golden_pass_resource": "resources.golden_pass", "golden_pass_offer": "tactical_offers.golden_pass",
//         "milestones": [{"pass_point": 100, "normal_reward": "zidor_pass_rewards.chips", …}],
//         "bonus_bank": {"tier1_requirement": 100, "tier1_reward": "zidor_pass_rewards.bank", "percent_per_tier": 10}}}
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

class ProtoZidorPassReward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorPassReward>& type);

    Ref<LootTable<ILootTableContext>> Loot;
    Ref<LocalizedString> Desc;
    std::string Icon, Icon2;
};

class ProtoZidorPassMileStone final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoZidorPassMileStone>& type);
    JsonObject ToJson() const; // for the backend, which checks claims against it

    int32_t PassPoint = 0; // the total points that the milestone takes
    ProtoRef<ProtoZidorPassReward> NormalReward, GoldReward;
};

class ProtoZidorPassBonusBank final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoZidorPassBonusBank>& type);
    JsonObject ToJson() const;

    // Tiers count from 0; the amounts of negative tiers are 0. The amount of each tier is rounded up before the next
    // one is computed from it. These throw OverflowException if an amount is above the largest int32_t.
    int32_t BalanceForTier(int32_t tier) const;
    FixedPointNumber RewardForTier(FixedPointNumber firstTierAmount, int32_t tier) const;
    FixedPointNumber Grow(FixedPointNumber amount) const; // returns the amount of the next tier

    int32_t Tier1Requirement = 0; // 0: there is no bonus bank
    ProtoRef<ProtoZidorPassReward> Tier1Reward;
    FixedPointNumber PercentPerTier;
};

class ProtoZidorPass final : public ProtoObject {
public:
    // How far a player gets with a number of points.
    struct Level {
        int32_t MileStones = 0, BonusTiers = 0;
        int32_t NextLevelGoal = 0; // points that are missing; 0 if there is no next level
    };

    static void Describe(DescriptionOf<ProtoZidorPass>& type);
    Level LevelAt(int32_t passPoints) const;
    int32_t PointsTo(int32_t mileStone) const; // counted from the milestone before
    JsonArray MileStonesAsJson() const;

    std::vector<Ref<ProtoZidorPassMileStone>> MileStones; // in the order of their points
    Ref<ProtoZidorPassBonusBank> BonusBank = New<ProtoZidorPassBonusBank>();
    ProtoRef<ProtoTacticalOffer> GoldenPassOffer;
    ProtoRef<ProtoResource> PassPointResource, GoldenPassResource;

    // For the client.
    ProtoRef<ProtoPopup> ActivePopup;
    std::string RoundelPrefab, DeepLinkRoundel;
    Ref<ProtoRequirement<MetaSimContext>> RoundelRequirement;
    int32_t MileStoneRequireForTriggerPassPopup = 0, CooldownTriggerPassPopup = 0;
    // For the telemetry.
    int32_t SegmentId = 0;
    std::string SegmentName, ZidorPassSeasonId;
};

} // namespace Brackwen::Sim::Proto
