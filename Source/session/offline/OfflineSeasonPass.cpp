#include "session/offline/OfflineSeasonPass.h"

#include "core/config/Json.h"
#include "game/pass/ProtoZidorPass.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Client {

static constexpr int32_t cClaimed = 2;

// A season that isn't the one on record begins with nothing claimed.
static JsonObject ProgressIn(const OfflineSharedDataProvider& documents, const JsonValue& season) {
    const JsonValue known = documents.FetchSharedValue(cPassDocument);
    if (known.Is<JsonObject>() && known["CurrentBattlePassEventId"] == season) return known.As<JsonObject>();
    return {{"CurrentBattlePassEventId", season},
            {"CurrentSegmentId", ""},
            {"MilestoneRewards", JsonObject()},
            {"BonusBankRewards", JsonArray()}};
}

JsonValue ClaimPassMilestone(OfflineSharedDataProvider& documents, const JsonValue& request) {
    const auto& milestones = request["mileStone_configs"].As<JsonArray>();
    const auto index = Json::GetValue<int32_t>(request, "tier_index", -1);
    const bool isGolden = Json::GetValue(request, "is_golden", false);
    if (index < 0 || index >= static_cast<int32_t>(milestones.Count())) return {};
    const JsonValue& milestone = milestones[static_cast<size_t>(index)];
    const JsonValue reward = milestone[isGolden ? "gold_reward" : "normal_reward"];
    if (Json::GetValue<int32_t>(request, "pass_points", 0) < Json::GetValue<int32_t>(milestone, "pass_points", 0) ||
        reward == JsonValue(""))
        return {};

    JsonObject progress = ProgressIn(documents, request["zidor_pass_event_id"]);
    const std::string name = std::to_string(index), side = isGolden ? "Gold" : "Free";
    if (progress["MilestoneRewards"][name][side]["Status"] == JsonValue(cClaimed)) return {};
    JsonValue& sides = progress.Edit("MilestoneRewards").Edit<JsonObject>().Edit(name);
    if (sides.IsNull()) sides = JsonObject();
    sides.Edit<JsonObject>().Set(side, JsonObject{{"Rewards", reward}, {"Status", cClaimed}});
    documents.CommitSharedValue(std::string(cPassDocument), progress);
    return reward;
}

static bool IsFull(int32_t tier, const JsonValue& request) {
    const auto& milestones = request["mileStone_configs"].As<JsonArray>();
    const JsonValue& terms = request["bonusBank_configs"];
    ProtoZidorPassBonusBank bank;
    bank.Tier1Requirement = Json::GetValue<int32_t>(terms, "tier1_requirement", 0);
    if (tier < 0 || milestones.IsEmpty() || bank.Tier1Requirement <= 0 ||
        !FixedPointNumber::TryParse(Json::GetValue<std::string>(terms, "percent_per_tier", "0"), bank.PercentPerTier))
        return false;
    int64_t left = Json::GetValue<int64_t>(request, "pass_points", 0) -
                   Json::GetValue<int64_t>(milestones[milestones.Count() - 1], "pass_points", 0);
    for (int32_t each = 0; each <= tier && left >= 0; ++each) left -= bank.BalanceForTier(each);
    return left >= 0;
}

JsonValue ClaimPassBonusBank(OfflineSharedDataProvider& documents, const JsonValue& request) {
    const auto tier = Json::GetValue<int32_t>(request, "bonus_bank_tier_index", -1);
    if (!IsFull(tier, request)) return {};
    JsonObject progress = ProgressIn(documents, request["zidor_pass_event_id"]);
    auto& tiers = progress.Edit("BonusBankRewards").Edit<JsonArray>();
    for (const JsonValue& claimed : tiers)
        if (claimed["Tier"] == JsonValue(tier)) return {};
    const JsonValue reward = request["bonusBank_configs"]["tier1_reward"];
    tiers.Add(JsonObject{{"Tier", tier}, {"BaseRewards", reward}, {"Status", cClaimed}});
    documents.CommitSharedValue(std::string(cPassDocument), progress);
    return reward;
}

} // namespace Brackwen::Client
