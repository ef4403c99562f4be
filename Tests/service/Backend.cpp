#include "service/Backend.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "service/Calendar.h"
#include "service/Chats.h"
#include "service/Letters.h"
#include "service/Scoreboards.h"
#include "service/Statistics.h"
#include "session/GameContent.h"
#include "session/SessionExceptions.h"

namespace Brackwen::Client::Testing {

static constexpr const char* cShared = "shared"; // the documents that clubs share

Backend::Backend(Services services) : _services(std::move(services)) {
    _host.Start(JsonObject{{"enable_debug_session", true}}, _services.Files.LoadStreamingAssetBytes(cContentFile),
                _services.Files.LoadStreamingAssetText(cContentVersionFile));
    RegisterActions();
}

JsonValue Backend::Answer(const std::string& path, const Form& form) {
    const std::lock_guard lock(_mutex);
    const Request* const request = Requests().Find(path);
    if (!request) return JsonObject{{"error", "There is nothing at " + path}};
    try {
        _shared.emplace(_messages, _records[cShared]);
        const std::string token = FieldIn(form, "access_token");
        _player = token.empty() ? 0 : FindPlayer(_records, token);
        const std::string* session = form.Find("session_token");
        if (session && _records["player_" + std::to_string(_player)]["session"] != *session)
            throw InvalidOperationException(std::string(cSessionReplaced));
        JsonValue answer = (*request)(*this, form);
        Keep();
        return answer;
    } catch (const std::exception& e) {
        Undo();
        return JsonObject{{"error", e.what()}};
    }
}

void Backend::Keep() {
    if (std::optional<JsonObject> documents = _shared->Changed()) _records.Edit(cShared) = std::move(*documents);
    _records.Keep();
    for (const auto& work : std::exchange(_afterKeep, {})) work();
}

void Backend::Undo() {
    _records.Undo();
    _said.clear();
    _afterKeep.clear();
}

void Backend::RefuseOnce(const std::string& action, const std::string& reason) {
    const std::lock_guard lock(_mutex);
    _refusals[action] = reason;
}

// Clubs.

std::string Backend::ClubIn(int64_t player) {
    return Json::GetValue<std::string>(_records["player_" + std::to_string(player)], "club");
}

JsonObject Backend::ClubOf(int64_t player) {
    const std::lock_guard lock(_mutex);
    const JsonValue* club = _records["groups"].Find(ClubIn(player));
    return club ? club->As<JsonObject>() : JsonObject();
}

// Who waits to be let in doesn't hear its chat.
JsonObject Backend::ClubAsToldTo(int64_t player) {
    JsonObject club = ClubOf(player);
    if (JsonValue(club)["members"][std::to_string(player)]["rank"] == "Pending") club.Set("chat_channel", "closed");
    return club;
}

// Players.

std::optional<double> Backend::ChangeLoyaltyPoints(const std::string& token, double change) {
    const std::lock_guard lock(_mutex);
    JsonObject& player = _records.Edit("player_" + std::to_string(FindPlayer(_records, token)));
    if (!player.Contains(cLoyaltyPoints)) return {};
    const int64_t points = player[cLoyaltyPoints].As<int64_t>() + static_cast<int64_t>(change);
    player.Set(cLoyaltyPoints, points);
    _records.Keep();
    return static_cast<double>(points);
}

JsonObject Backend::CreateSession(const Form& form) {
    const DateTime now = _services.Clock.UtcNow();
    const std::string id = std::to_string(_player);
    const JsonValue data = JsonObject{{"sid", id},
                                      {"name", "NonNull"},
                                      {"time_coord", JsonValue::Parse(form.At("time_coord"))},
                                      {"averageIap2Week", "0"},
                                      {"dynamic_hash", FieldIn(form, "dynamic_hash")},
                                      {"country", Statistics::Country()},
                                      {"segmented_info", FieldIn(form, "segmented_info")},
                                      {"schedule", MakeCalendar(now)}};
    JsonObject player = Player();
    _rooms.Leave(_player);
    if (!player.Contains("state")) {
        const SimResult created(_host.CreateNewPlayerSaveData(Format("{0:X}", now.Ticks()), id, data.ToJson()));
        if (!created.Success()) return {{"error", created.ErrorOrFailure()}};
        player.Set("state", created.Data);
    }
    SimResult started(_host.StartSession(id, player["state"].As<std::string>(), data.ToJson(), ""));
    _actions.HandleServerActions(started);
    if (!started.Success()) return {{"error", started.ErrorOrFailure()}};
    const std::string session = NewToken(); // others of the player end with it
    Player().Set("session", session);
    Player().Set("state", started.Data);
    Player().Remove("batch");
    return {{"session_token", session}, {"sid", id}, {"game_state", started.Data}, {"enable_debug_session", true}};
}

// A batch that comes again was applied, and only its answer was lost.
JsonObject Backend::Simulate(const Form& form, bool isServerFirst) {
    const JsonValue batch = form.At("batch_id"), state = Player()["state"];
    if (Player()["batch"] == batch) return Player()["answer"].As<JsonObject>();
    const JsonValue club = ClubOf(_player);
    const JsonObject fetch =
        form.Contains("fetch") ? JsonValue::Parse(form.At("fetch")).As<JsonObject>() : JsonObject();
    const SimResult result = isServerFirst ? _server.RunServerFirst(state.As<std::string>(), form.At("commands"), fetch,
                                                                    FetchDocuments(fetch, true))
                                           : _server.RunCommands(state.As<std::string>(), form.At("commands"));
    if (!result.Success()) {
        Undo();
        QzLogger::LogWarning("Service", "{0}: {1}", _player, result.ErrorOrFailure());
        if (result.Error.empty() && isServerFirst) return {{"sync_commands", JsonArray()}, {"failure", result.Failure}};
        return {{"error", result.ErrorCode.empty() ? result.ErrorOrFailure() : result.ErrorCode}};
    }
    // The server hasn't looked at what was fetched for others, and some documents are claimed by that.
    if (isServerFirst && !result.ResponseMap.Contains("sync_commands"))
        throw InvalidOperationException("The server applies no such command first.");
    // Who leaves has his last word in the club.
    const JsonValue now = ClubOf(_player), &told = now["id"].IsNull() ? club : now;
    const auto channel = Json::GetValue<std::string>(told, "chat_channel"); // empty if the club has ended
    for (JsonObject& message : std::exchange(_said, {}))
        if (!channel.empty()) Say(_records, channel, message, _services.Clock.UtcNow());
    Player().Set("state", result.Data);
    Player().Set("batch", batch);
    Player().Set("answer", result.ResponseMap);
    return result.ResponseMap;
}

// Documents.

JsonObject Backend::FetchDocuments(const JsonObject& requests, bool isForCommand) {
    const std::string club = Club();
    return _server.Fetch(
        requests, {{"qzid", _player}, {"groups", JsonObject{{"guild", club.empty() ? "-1" : club}}}},
        [this](const std::string& name) { return _shared->FetchSharedValue(name); },
        [&](const std::string& kind, const JsonValue& request) { return FindDocument(kind, request, isForCommand); });
}

JsonValue Backend::FindDocument(const std::string& kind, const JsonValue& request, bool isForCommand) {
    if (kind == "group") return ClubAsToldTo(_player);
    if (kind == "group_members") return JsonObject{{"group_members", ClubOf(_player)["members"]}};
    if (kind == "group_scoreboard_entry") return FindClubsEntry(_records, request);
    if (kind == "guild_season_tournament_bucket") return FindClubsBucket(_records, request, Club());
    if (kind == "gamelift_matchmaking_status") return _rooms.StatusOf(_player);
    if (kind == "corvath_player_loyalty") return Player()[cLoyaltyPoints];
    const auto box = Json::GetValue<std::string>(request, "box_id");
    if (!box.empty() && !box.ends_with(":" + std::to_string(_player))) throw InvalidOperationException("Unauthorized");
    if (!box.empty()) ThrowAwayLetters(_messages, box, _services.Clock.UtcNow());
    OfflineSharedDataProvider own(_messages, Json::GetValue<JsonObject>(Player(), "documents"));
    JsonValue document = own.FetchExternalValue(kind, request);
    if (kind == "all_messages") TellEnds(document);
    if (std::optional<JsonObject> changed = own.Changed(); changed && isForCommand)
        Player().Set("documents", std::move(*changed));
    return document;
}

} // namespace Brackwen::Client::Testing
