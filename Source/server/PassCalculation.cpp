// Calculates how many points a tier of the season pass's bonus bank requires. The backend's tools show the result to
// the designers of a pass.
#include "core/config/Json.h"
#include "game/pass/ProtoZidorPass.h"
#include "runtime/text/Parse.h"
#include "server/ServerHost.h"

namespace Brackwen::Server {

std::string ServerHost::ZidorPassSharedCalculation(Text configJson, Text tierText) {
    return Answer("", [&]() -> ResultEnvelope {
        const JsonValue config = JsonValue::Parse(configJson);
        if (!config.Is<JsonObject>())
            return ResultEnvelope::Failed("Failed to deserialize 'configJson into a Dictionary");
        const auto tier = Parse<int32_t>(tierText);
        const auto read = [&](Text key, std::string absent) { return Json::GetValue(config, key, std::move(absent)); };
        const auto requirement = Parse<int32_t>(read("tier1_requirement", "-1"));
        const std::string reward = read("tier1_reward", ""), percentText = read("percent_per_tier", "-1");
        FixedPointNumber percent;
        if (!FixedPointNumber::TryParse(percentText, percent))
            return ResultEnvelope::Failed("Failed to parse the percent per tier " + percentText);
        if (requirement < 0 || reward.empty() || percent < 0)
            return ResultEnvelope::Failed(Format("Rurud Odiz has wrong data configuration tierRequirement: {0} - "
                                                 "tier1Reward: {1} - percentPerTier: {2}",
                                                 requirement, reward, percent));
        if (tier < -1) throw ArgumentOutOfRangeException("tier");
        ProtoZidorPassBonusBank bank;
        bank.Tier1Requirement = requirement;
        bank.PercentPerTier = percent;
        return {.data = JsonObject{{"result", bank.BalanceForTier(tier)}}};
    });
}

} // namespace Brackwen::Server
