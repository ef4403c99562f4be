#include "game/shared/FetchRequest.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Sim {

static constexpr std::string_view cSharedValues = "shared_values";

// The order in which the members are sent.
static constexpr std::string_view cMembers[] = {"group_members",
                                                "group",
                                                "event_schedule",
                                                "unmarked_message_box_size",
                                                "all_messages",
                                                cSharedValues,
                                                "purchase_receipt_verification",
                                                "guild_season_tournament_bucket",
                                                "group_scoreboard_entry",
                                                "gamelift_matchmaking_status",
                                                "corvath_player_loyalty",
                                                "corvath_vip_config",
                                                "corvath_vip_check_end_of_status",
                                                "claim_zidor_pass_milestone",
                                                "claim_zidor_pass_bonus_bank"};

static void AddSharedValue(JsonObject& found, const std::string& name, const ISharedKeyFetchRequest& request) {
    if (!found.Contains(cSharedValues)) found.Set(cSharedValues, JsonObject());
    std::string payload = request.EncodePayload();
    found.Edit(cSharedValues).Edit<JsonObject>().Edit().Add(name, payload.empty() ? "{}" : std::move(payload));
}

static void AddDocument(JsonObject& found, const std::string& name, const FetchRequest& request, JsonValue json) {
    if (const JsonValue* earlier = found.Find(name); earlier && *earlier != json)
        QzLogger::LogWarning("FetchRequestExtensions",
                             "Duplicate {0}s detected. Ignoring the first and using the second.",
                             request.GetType().Name());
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
            AddDocument(found, name, *request, std::move(*json));
        } else {
            continue;
        }
        if (keyMapping) (*keyMapping)[name] = &key;
    }

    JsonObject ordered;
    for (std::string_view name : cMembers)
        if (const JsonValue* json = found.Find(name)) ordered.Set(name, *json);
    return ordered;
}

} // namespace Brackwen::Sim
