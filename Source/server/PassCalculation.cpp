// How much a tier of the season pass's bonus bank asks for. The tools of the backend show it to those who design a
// pass.
#include "core/config/Json.h"
#include "runtime/text/Parse.h"
#include "server/ServerHost.h"

namespace Brackwen::Server {

// Each tier asks for so many percent more than the one before it, in whole points.
static int32_t BalanceOf(int32_t tier, int32_t firstRequirement, FixedPointNumber percent) {
    if (tier < -1) throw ArgumentOutOfRangeException("tier");
    if (tier < 0) return 0;
    const FixedPointNumber growth = 1 + percent / 100;
    FixedPointNumber balance(firstRequirement);
    for (int32_t step = 0; step < tier; ++step) {
        const FixedPointNumber next = FixedPointNumber::Ceil(balance * growth);
        if (next > std::numeric_limits<int32_t>::max()) throw OverflowException();
        if (next == balance) break; // as it is for all further tiers
        balance = next;
    }
    return balance.ToInt();
}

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
        return {.data = JsonObject{{"result", BalanceOf(tier, requirement, percent)}}};
    });
}

} // namespace Brackwen::Server
