#include "game/shared/FetchRequest.h"

#include "core/logging/QzLogger.h"

#include <algorithm>

namespace Brackwen::Sim {

static constexpr std::string_view cSharedValues = "shared_values";

namespace {

struct Member {
    std::string_view name;
    std::string_view request; // its name in the warning about duplicates; empty if duplicates are fine
};

} // namespace

// The order in which the members are sent.
static constexpr Member cMembers[] = {
    {"group_members", {}},
    {"group", {}},
    {"event_schedule", "EventScheduleFetchRequest"},
    {"unmarked_message_box_size", "UnmarkedMessageBoxSizeFetchRequest"},
    {"all_messages", "MessagesFetchRequest"},
    {cSharedValues, {}},
    {"purchase_receipt_verification", "PurchaseReceiptVerificationFetchRequest"},
    {"guild_season_tournament_bucket", "GuildTournamentBucketFetchRequest"},
    {"group_scoreboard_entry", "GroupScoreboardEntryFetchRequest"},
    {"gamelift_matchmaking_status", {}},
    {"corvath_player_loyalty", {}},
    {"corvath_vip_config", {}},
    {"corvath_vip_check_end_of_status", {}},
    {"claim_zidor_pass_milestone", "ClaimZidorPassMileStoneFetchRequest"},
    {"claim_zidor_pass_bonus_bank", "ClaimBonusBankRewardFetchRequest"},
};

static void AddSharedValue(JsonObject& found, const std::string& name, const ISharedKeyFetchRequest& request) {
    if (!found.Contains(cSharedValues)) found.Set(cSharedValues, JsonObject());
    std::string payload = request.EncodePayload();
    found.Edit(cSharedValues).Edit<JsonObject>().Edit().Add(name, payload.empty() ? "{}" : std::move(payload));
}

static void AddDocument(JsonObject& found, const std::string& name, JsonValue json) {
    const auto member = std::ranges::find(cMembers, name, &Member::name);
    if (found.Contains(name) && member != std::end(cMembers) && !member->request.empty())
        QzLogger::LogWarning("FetchRequestExtensions",
                             "Duplicate {0}s detected. Ignoring the first and using the second.", member->request);
    found.Set(name, std::move(json));
}

JsonObject FormatFetchRequestJson(const FetchRequests& requests, FetchKeyMapping* keyMapping) {
    JsonObject found;
    for (const Ref<FetchRequest>& request : requests) {
        const ISharedKey& key = request->SharedKey();
        std::string name = key.PersistenceID().Name();
        if (const auto shared = request.As<ISharedKeyFetchRequest>()) {
            name = std::to_string(key.UniqueID());
            AddSharedValue(found, name, *shared);
        } else if (std::optional<JsonValue> json = request->ToJson()) {
            AddDocument(found, name, std::move(*json));
        } else {
            continue;
        }
        if (keyMapping) (*keyMapping)[name] = &key;
    }

    JsonObject ordered;
    for (const Member& member : cMembers)
        if (const JsonValue* json = found.Find(member.name)) ordered.Set(member.name, *json);
    return ordered;
}

} // namespace Brackwen::Sim
