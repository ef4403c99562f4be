#pragma once
// A season pass. It rewards players for the points that they collect during the season. Each milestone has a reward for
// all players, and another reward for players who bought the golden pass. After the last milestone, the bonus bank
// offers an unlimited number of tiers. Each tier requires more points than the previous tier, and pays more.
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
    JsonObject ToJson() const; // sent to the backend to validate claims

    int32_t PassPoint = 0; // total points needed to reach the milestone
    ProtoRef<ProtoZidorPassReward> NormalReward, GoldReward;
};

class ProtoZidorPassBonusBank final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoZidorPassBonusBank>& type);
    JsonObject ToJson() const;

    // Tiers are numbered from 0. The amount of a negative tier is 0. Each tier's amount is rounded up before the next
    // tier's amount is computed from it. BalanceForTier and RewardForTier throw OverflowException if an amount exceeds
    // the range of int32_t.
    int32_t BalanceForTier(int32_t tier) const;
    FixedPointNumber RewardForTier(FixedPointNumber firstTierAmount, int32_t tier) const;
    FixedPointNumber NextTierAmount(FixedPointNumber amount) const;

    int32_t Tier1Requirement = 0; // 0 if there is no bonus bank
    ProtoRef<ProtoZidorPassReward> Tier1Reward;
    FixedPointNumber PercentPerTier;
};

class ProtoZidorPass final : public ProtoObject {
public:
    // The level that a player reaches with a given number of points.
    struct Level {
        int32_t MileStones = 0, BonusTiers = 0;
        int32_t NextLevelGoal = 0; // points still needed for the next level; 0 if there is none
    };

    static void Describe(DescriptionOf<ProtoZidorPass>& type);
    Level LevelAt(int32_t passPoints) const;
    int32_t PointsTo(int32_t mileStone) const; // points from the previous milestone to this one
    JsonArray MileStonesAsJson() const;

    std::vector<Ref<ProtoZidorPassMileStone>> MileStones; // in ascending order of points
    Ref<ProtoZidorPassBonusBank> BonusBank = New<ProtoZidorPassBonusBank>();
    ProtoRef<ProtoTacticalOffer> GoldenPassOffer;
    ProtoRef<ProtoResource> PassPointResource, GoldenPassResource;

    // Presentation in the client.
    ProtoRef<ProtoPopup> ActivePopup;
    std::string RoundelPrefab, DeepLinkRoundel;
    Ref<ProtoRequirement<MetaSimContext>> RoundelRequirement;
    int32_t MileStoneRequireForTriggerPassPopup = 0, CooldownTriggerPassPopup = 0;
    // For telemetry.
    int32_t SegmentId = 0;
    std::string SegmentName, ZidorPassSeasonId;
};

} // namespace Brackwen::Sim::Proto
