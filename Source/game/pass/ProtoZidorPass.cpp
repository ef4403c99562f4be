#include "game/pass/ProtoZidorPass.h"

#include "game/MetaSimulation.h"
#include "game/liveevents/Popups.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoZidorPassReward, Category("zidor_pass_rewards"), QZ_KEY(Loot, "loot").Required().Validated(),
           QZ_KEY(Desc, "desc"), QZ_KEY(Icon, "icon"), QZ_KEY(Icon2, "icon2"))

QZ_CONTENT_PART(ProtoZidorPassMileStone, QZ_KEY(PassPoint, "pass_point"),
                QZ_KEY(NormalReward, "normal_reward").Resolved(), QZ_KEY(GoldReward, "gold_reward").Resolved())

QZ_CONTENT_PART(ProtoZidorPassBonusBank, QZ_KEY(Tier1Requirement, "tier1_requirement"),
                QZ_KEY(Tier1Reward, "tier1_reward").Resolved(),
                QZ_KEY(PercentPerTier, "percent_per_tier").NotNegative())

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
    QZ_KEY(MileStones, "milestones").Validated();
    QZ_KEY(BonusBank, "bonus_bank").Validated();
    QZ_KEY(ActivePopup, "active_popup").Resolved();
    QZ_KEY(RoundelPrefab, "roundel_prefab");
    QZ_KEY(GoldenPassOffer, "golden_pass_offer").Resolved();
    QZ_KEY(PassPointResource, "pass_point_resource").Required();
    QZ_KEY(GoldenPassResource, "golden_pass_resource").Required();
    QZ_KEY(SegmentId, "segment_id");
    QZ_KEY(SegmentName, "segment_name");
    QZ_KEY(DeepLinkRoundel, "roundel_deep_link_uri");
    QZ_KEY(RoundelRequirement, "roundel_requirement").Validated();
    QZ_KEY(ZidorPassSeasonId, "zidor_pass_season_id");
    QZ_KEY(MileStoneRequireForTriggerPassPopup, "milestone_require_for_trigger_pass_popup");
    QZ_KEY(CooldownTriggerPassPopup, "cooldown_trigger_pass_popup");
}

FixedPointNumber ProtoZidorPassBonusBank::NextTierAmount(FixedPointNumber amount) const {
    return FixedPointNumber::Ceil(amount * (FixedPointNumber::One + PercentPerTier / 100));
}

FixedPointNumber ProtoZidorPassBonusBank::RewardForTier(FixedPointNumber firstTierAmount, int32_t tier) const {
    if (tier < 0) return {};
    FixedPointNumber amount = firstTierAmount;
    for (int32_t i = 0; i < tier; ++i) {
        const FixedPointNumber next = NextTierAmount(amount);
        if (next > std::numeric_limits<int32_t>::max()) throw OverflowException();
        if (next == amount) break; // the amount has stopped growing
        amount = next;
    }
    return amount;
}

int32_t ProtoZidorPassBonusBank::BalanceForTier(int32_t tier) const {
    return FixedPointNumber::CeilToInt(RewardForTier(FixedPointNumber(Tier1Requirement), tier));
}

int32_t ProtoZidorPass::PointsTo(int32_t mileStone) const {
    const auto pointsOf = [&](int32_t i) { return i < 0 ? 0 : MileStones.at(static_cast<size_t>(i))->PassPoint; };
    return std::max(pointsOf(mileStone) - pointsOf(mileStone - 1), 0);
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
        needed = BonusBank->NextTierAmount(needed);
    }
    level.NextLevelGoal = FixedPointNumber::CeilToInt(needed - left);
    return level;
}

} // namespace Brackwen::Sim::Proto
