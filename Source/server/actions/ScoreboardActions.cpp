#include "game/shared/BackendRequests.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

template<class T> static JsonValue OrNull(const std::optional<T>& value) { return value ? JsonValue(*value) : nullptr; }

static JsonObject Describe(const ScoreboardCreateParams& board, DateTime now) {
    const auto today = [now](const std::optional<TimeSpan>& time) {
        return time ? JsonValue((now.Date() + *time).ToUnixMilliseconds()) : nullptr;
    };
    return {{"cfg", JsonObject{{"top_size", OrNull(board.TopSize)},
                               {"end_ms", today(board.CloseScoreboardTime)},
                               {"delete_ms", today(board.DeleteScoreboardTime)},
                               {"tie_type", board.TieResolveType}}}};
}

static JsonObject Describe(const ScoreboardHashMods& mods) {
    JsonObject json;
    for (const auto& [name, mod] : mods) {
        JsonObject change;
        if (mod.SetValue) change.Set("value", *mod.SetValue);
        if (mod.Delta) {
            change.Set("delta", *mod.Delta);
            const std::string start = mod.InitialValue.value_or("");
            change.Set("initial_value", start.empty() ? "0" : start);
        }
        if (!change.IsEmpty()) json.Set(name, change);
    }
    return json;
}

static JsonObject Describe(const RequestScoreboardUpdate& update, MetaSimulation& sim) {
    JsonObject json{{"sb_name", update.ScoreboardName},
                    {"entry_id", update.EntryId},
                    {"bucket", update.Bucket.empty() ? update.DEFAULT_BUCKET : std::string_view(update.Bucket)}};
    if (update.SetValue) json.Set("value", *update.SetValue);
    if (update.Delta) {
        json.Set("delta", *update.Delta);
        json.Set("initial_value", update.InitialValue.value_or(0));
    }
    if (update.Delete) json.Set("delete", *update.Delete);
    if (!update.GroupId.empty()) json.Set("group", update.GroupId);
    if (!update.GroupBucket.empty()) json.Set("group_bucket", update.GroupBucket);
    const DateTime now = sim.Now().ToDateTime();
    if (update.CreateParams) json.Set("new_sb_opts", Describe(*update.CreateParams, now));
    if (update.GroupCreateParams) json.Set("new_group_sb_opts", Describe(*update.GroupCreateParams, now));
    if (!update.HashMods.IsEmpty()) json.Set("hash_mods", Describe(update.HashMods));
    if (!update.GroupHashMods.IsEmpty()) json.Set("group_hash_mods", Describe(update.GroupHashMods));
    return json;
}

static const ServerActionRow cScoreboardActions[] = {
    AddedTo("update_scoreboard",
            [](const RequestScoreboardUpdate& update, MetaSimulation& sim) { return Describe(update, sim); }),
};

std::span<const ServerActionRow> ScoreboardActions() { return cScoreboardActions; }

} // namespace Brackwen::Server
