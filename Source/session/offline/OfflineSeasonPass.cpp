#include "session/offline/OfflineSeasonPass.h"

#include "core/config/Json.h"
#include "game/pass/ProtoZidorPass.h"
#include "runtime/text/Parse.h"

#include <algorithm>

namespace Brackwen::Client {

static constexpr int32_t cClaimed = 2;
static constexpr const char* cSeason = "CurrentBattlePassEventId";

// Files from older versions of the game contain a single season instead of a list.
static std::vector<JsonValue> SeasonsIn(const JsonValue& document) {
    if (const auto* seasons = document.TryAs<JsonArray>()) return {seasons->begin(), seasons->end()};
    return document.IsNull() ? std::vector<JsonValue>() : std::vector{document};
}
static auto Find(std::vector<JsonValue>& seasons, const JsonValue& season) {
    return std::ranges::find_if(seasons, [&](const JsonValue& each) { return each[cSeason] == season; });
}

JsonValue PassProgressIn(const JsonValue& document, const JsonValue& season) {
    std::vector<JsonValue> seasons = SeasonsIn(document);
    const auto known = Find(seasons, season);
    return known == seasons.end() ? JsonValue() : *known;
}

JsonValue FindPassMilestone(const JsonValue& document, const JsonValue& request) {
    const auto& milestones = request["mileStone_configs"].As<JsonArray>();
    const auto index = Json::GetValue<int32_t>(request, "tier_index", -1);
    const bool isGolden = Json::GetValue(request, "is_golden", false);
    if (index < 0 || index >= static_cast<int32_t>(milestones.Count())) return {};
    const JsonValue& milestone = milestones[static_cast<size_t>(index)];
    const JsonValue reward = milestone[isGolden ? "gold_reward" : "normal_reward"];
    if (Json::GetValue<int32_t>(request, "pass_points", 0) < Json::GetValue<int32_t>(milestone, "pass_points", 0) ||
        reward == JsonValue(""))
        return {};

    const JsonValue progress = PassProgressIn(document, request["zidor_pass_event_id"]);
    const JsonValue& status = progress["MilestoneRewards"][std::to_string(index)][isGolden ? "Gold" : "Free"]["Status"];
    return status == JsonValue(cClaimed) ? JsonValue() : reward;
}

static bool IsBonusTierFull(int32_t tier, const JsonValue& request) {
    const auto& milestones = request["mileStone_configs"].As<JsonArray>();
    const JsonValue& bankConfig = request["bonusBank_configs"];
    static constexpr int32_t cMaxTiers = 10'000; // limits the loop below, because a client may request any tier
    ProtoZidorPassBonusBank bank;
    bank.Tier1Requirement = Json::GetValue<int32_t>(bankConfig, "tier1_requirement", 0);
    if (tier < 0 || tier >= cMaxTiers || milestones.IsEmpty() || bank.Tier1Requirement <= 0 ||
        !FixedPointNumber::TryParse(Json::GetValue<std::string>(bankConfig, "percent_per_tier", "0"),
                                    bank.PercentPerTier))
        return false;
    int64_t pointsLeft = Json::GetValue<int64_t>(request, "pass_points", 0) -
                         Json::GetValue<int64_t>(milestones[milestones.Count() - 1], "pass_points", 0);
    for (int32_t each = 0; each <= tier && pointsLeft >= 0; ++each) pointsLeft -= bank.BalanceForTier(each);
    return pointsLeft >= 0;
}

JsonValue FindPassBonus(const JsonValue& document, const JsonValue& request) {
    const auto tier = Json::GetValue<int32_t>(request, "bonus_bank_tier_index", -1);
    if (!IsBonusTierFull(tier, request)) return {};
    const JsonValue progress = PassProgressIn(document, request["zidor_pass_event_id"]);
    if (const auto* tiers = progress["BonusBankRewards"].TryAs<JsonArray>())
        for (const JsonValue& each : *tiers)
            if (each["Tier"] == JsonValue(tier)) return {};
    return request["bonusBank_configs"]["tier1_reward"];
}

// Rewards can only be claimed in the current season and the previous one, so it is enough to keep three seasons.
JsonValue WithPassClaim(const JsonValue& document, const JsonValue& claim) {
    static constexpr size_t cMaxSeasons = 3;
    std::vector<JsonValue> seasons = SeasonsIn(document);
    const JsonValue& season = claim["zidor_pass_event_id"];
    if (Find(seasons, season) == seasons.end()) {
        if (seasons.size() == cMaxSeasons) seasons.erase(seasons.begin());
        seasons.emplace_back(JsonObject{{cSeason, season},
                                        {"CurrentSegmentId", ""},
                                        {"MilestoneRewards", JsonObject()},
                                        {"BonusBankRewards", JsonArray()}});
    }
    auto& progress = Find(seasons, season)->Edit<JsonObject>();
    const JsonValue &index = claim["index"], &type = claim["type"];
    if (type == "BonusBank") {
        progress.Edit("BonusBankRewards").Edit<JsonArray>().Add(JsonObject{{"Tier", index}, {"Status", cClaimed}});
    } else {
        JsonValue& rewards = progress.Edit("MilestoneRewards").Edit<JsonObject>().Edit(index.ToJson());
        if (rewards.IsNull()) rewards = JsonObject();
        rewards.Edit<JsonObject>().Set(type.As<std::string>(), JsonObject{{"Status", cClaimed}});
    }
    return JsonArray(std::move(seasons));
}

JsonValue WithoutPassClaims(const JsonValue& document, const JsonValue& season) {
    std::vector<JsonValue> seasons = SeasonsIn(document);
    std::erase_if(seasons, [&](const JsonValue& each) { return each[cSeason] == season; });
    return JsonArray(std::move(seasons));
}

} // namespace Brackwen::Client
