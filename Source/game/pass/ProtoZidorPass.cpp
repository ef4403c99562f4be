#include "game/pass/ProtoZidorPass.h"

#include "game/MetaSimulation.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoZidorPassReward, Category("zidor_pass_rewards"), KEY(Loot, "loot").Required().Validated(),
        KEY(Desc, "desc"), KEY(Icon, "icon"), KEY(Icon2, "icon2"))

COMPONENT(ProtoZidorPassMileStone, KEY(PassPoint, "pass_point"), KEY(NormalReward, "normal_reward").Resolved(),
          KEY(GoldReward, "gold_reward").Resolved())

COMPONENT(ProtoZidorPassBonusBank, KEY(Tier1Requirement, "tier1_requirement"),
          KEY(Tier1Reward, "tier1_reward").Resolved(), KEY(PercentPerTier, "percent_per_tier"))

static std::string PathOf(const ProtoRef<ProtoZidorPassReward>& reward) { return reward ? reward->ProtoPath() : ""; }

JsonObject ProtoZidorPassMileStone::ToJson() const {
    return {{"pass_points", PassPoint}, {"normal_reward", PathOf(NormalReward)}, {"gold_reward", PathOf(GoldReward)}};
}
JsonObject ProtoZidorPassBonusBank::ToJson() const {
    return {{"tier1_requirement", Tier1Requirement},
            {"tier1_reward", PathOf(Tier1Reward)},
            {"percent_per_tier", TextOf(PercentPerTier)}};
}
JsonArray ProtoZidorPass::MileStonesAsJson() const {
    JsonArray milestones;
    for (const Ref<ProtoZidorPassMileStone>& milestone : MileStones) milestones.Add(milestone->ToJson());
    return milestones;
}

void ProtoZidorPass::Describe(DescriptionOf<ProtoZidorPass>& type) {
    ProtoDescription b(type);
    b.Category("zidor_pass");
    KEY(MileStones, "milestones").Validated();
    KEY(BonusBank, "bonus_bank").Validated();
    KEY(ActivePopup, "active_popup");
    KEY(RoundelPrefab, "roundel_prefab");
    KEY(GoldenPassOffer, "golden_pass_offer").Resolved();
    KEY(PassPointResource, "pass_point_resource").Required();
    KEY(GoldenPassResource, "golden_pass_resource").Required();
    KEY(SegmentId, "segment_id");
    KEY(SegmentName, "segment_name");
    KEY(DeepLinkRoundel, "roundel_deep_link_uri");
    KEY(RoundelRequirement, "roundel_requirement").Validated();
    KEY(ZidorPassSeasonId, "zidor_pass_season_id");
    KEY(MileStoneRequireForTriggerPassPopup, "milestone_require_for_trigger_pass_popup");
    KEY(CooldownTriggerPassPopup, "cooldown_trigger_pass_popup");
}

FixedPointNumber ProtoZidorPassBonusBank::Grow(FixedPointNumber amount) const {
    return FixedPointNumber::Ceil(amount * (FixedPointNumber::One + PercentPerTier / 100));
}

FixedPointNumber ProtoZidorPassBonusBank::RewardForTier(FixedPointNumber firstTierAmount, int32_t tier) const {
    if (tier < 0) return {};
    FixedPointNumber amount = firstTierAmount;
    for (int32_t i = 0; i < tier; ++i) {
        const FixedPointNumber next = Grow(amount);
        if (next > std::numeric_limits<int32_t>::max()) throw OverflowException();
        if (next == amount) break; // and so it stays
        amount = next;
    }
    return amount;
}

int32_t ProtoZidorPassBonusBank::BalanceForTier(int32_t tier) const {
    return FixedPointNumber::CeilToInt(RewardForTier(FixedPointNumber(Tier1Requirement), tier));
}

ProtoZidorPass::Level ProtoZidorPass::LevelAt(int32_t passPoints) const {
    Level level;
    int32_t reached = 0;
    for (const Ref<ProtoZidorPassMileStone>& milestone : MileStones) {
        if (passPoints < milestone->PassPoint) {
            level.NextLevelGoal = milestone->PassPoint - passPoints;
            return level;
        }
        ++level.MileStones;
        reached = milestone->PassPoint;
    }
    if (MileStones.empty() || BonusBank->Tier1Requirement <= 0) return level;
    FixedPointNumber needed(BonusBank->Tier1Requirement);
    FixedPointNumber left(passPoints - reached);
    for (; left >= needed; ++level.BonusTiers) {
        left = left - needed;
        needed = BonusBank->Grow(needed);
    }
    level.NextLevelGoal = FixedPointNumber::CeilToInt(needed - left);
    return level;
}

} // namespace Brackwen::Sim::Proto
