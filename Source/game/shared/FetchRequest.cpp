#include "game/shared/FetchRequest.h"

#include "core/logging/QzLogger.h"

#include <algorithm>

namespace Brackwen::Sim {

static constexpr std::string_view cSharedValues = "shared_values";

namespace {

struct Member {
    std::string_view name;
    std::string_view requestName; // for the warning about duplicate requests; empty if duplicates are allowed
};

} // namespace

// All members in the order in which they are sent.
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

static void AddSharedValue(JsonObject& members, const std::string& name, const ISharedKeyFetchRequest& request) {
    if (!members.Contains(cSharedValues)) members.Set(cSharedValues, JsonObject());
    std::string payload = request.EncodePayload();
    members.Edit(cSharedValues).Edit<JsonObject>().Edit().Add(name, payload.empty() ? "{}" : std::move(payload));
}

static void AddDocument(JsonObject& members, const std::string& name, JsonValue json) {
    const auto member = std::ranges::find(cMembers, name, &Member::name);
    if (members.Contains(name) && member != std::end(cMembers) && !member->requestName.empty())
        QzLogger::LogWarning("FetchRequestExtensions",
                             "Duplicate {0}s detected. Ignoring the first and using the second.", member->requestName);
    members.Set(name, std::move(json));
}

JsonObject FormatFetchRequestJson(const FetchRequests& requests, FetchKeyMapping* keyMapping) {
    JsonObject members;
    for (const Ref<FetchRequest>& request : requests) {
        const ISharedKey& key = request->SharedKey();
        std::string name = key.PersistenceID().Name();
        if (const auto sharedRequest = request.As<ISharedKeyFetchRequest>()) {
            name = std::to_string(key.UniqueID());
            AddSharedValue(members, name, *sharedRequest);
        } else if (std::optional<JsonValue> json = request->ToJson()) {
            AddDocument(members, name, std::move(*json));
        } else {
            continue;
        }
        if (keyMapping) (*keyMapping)[name] = &key;
    }

    JsonObject ordered;
    for (const Member& member : cMembers)
        if (const JsonValue* json = members.Find(member.name)) ordered.Set(member.name, *json);
    return ordered;
}

} // namespace Brackwen::Sim
