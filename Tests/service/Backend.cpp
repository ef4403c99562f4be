#include "service/Backend.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Parse.h"
#include "service/Calendar.h"
#include "service/Chats.h"
#include "service/Letters.h"
#include "service/Scoreboards.h"
#include "service/Statistics.h"
#include "session/GameContent.h"
#include "session/SessionExceptions.h"

namespace Brackwen::Client::Testing {

static constexpr const char* cShared = "shared"; // the record with the shared documents of all clubs

// This service is for testers. Therefore, it enables debug commands, such as free chips.
Backend::Backend(Services services) : _services(std::move(services)) {
    _host.Start(JsonObject{{"enable_debug_session", true}}, _services.Files.LoadStreamingAssetBytes(cContentFile),
                _services.Files.LoadStreamingAssetText(cContentVersionFile));
    RegisterActions();
}

// Returns whether the player is a member of the club. Players who have only asked to join, or who were removed, aren't
// members.
static bool IsMember(const JsonValue& club, int64_t player) {
    const JsonValue& member = club["members"][std::to_string(player)];
    return !member.IsNull() && member["rank"] != "Pending";
}

JsonValue Backend::Answer(const std::string& path, const Form& form) {
    const std::lock_guard lock(_mutex);
    const Request* const request = Requests().Find(path);
    if (!request) return JsonObject{{"error", "There is nothing at " + path}};
    try {
        const std::string token = FieldIn(form, "access_token");
        _player = token.empty() ? 0 : FindPlayer(_records, token);
        const std::string* session = form.Find("session_token");
        if (session && _records["player_" + std::to_string(_player)]["session"] != *session)
            throw InvalidOperationException(std::string(cSessionReplaced));
        OpenClub();
        JsonValue answer = (*request)(*this, form);
        Save();
        return answer;
    } catch (const std::exception& e) {
        Undo();
        return JsonObject{{"error", e.what()}};
    }
}

// Returns whether the document belongs to the club. Documents are named after their club, such as "guild:requests:7-9".
// A game can request any name, but players may only access the documents of their own club.
static bool IsDocumentOf(const std::string& club, const std::string& document) {
    return !club.empty() && document.ends_with(":" + club);
}

void Backend::OpenClub() {
    const JsonValue club = ClubOf(_player);
    _club = IsMember(club, _player) ? club["id"].As<std::string>() : "";
    JsonObject documents;
    for (const auto& [name, document] : _records[cShared])
        if (IsDocumentOf(_club, name)) documents.Set(name, document);
    _shared.emplace(_messages, std::move(documents));
}

void Backend::Save() {
    if (const std::optional<JsonObject> documents = _shared->GetAllIfChanged())
        for (const auto& [name, document] : *documents)
            if (IsDocumentOf(_club, name)) _records.Edit(cShared).Set(name, document);
    _records.Save();
    _atUndo.clear();
    for (const auto& work : std::exchange(_afterSave, {})) work();
}

void Backend::Undo() {
    for (const auto& work : std::exchange(_atUndo, {})) work();
    _records.Undo();
    if (_shared) _shared->StartTransaction();
    _clubMessages.clear();
    _afterSave.clear();
}

void Backend::RefuseOnce(const std::string& action, const std::string& reason) {
    const std::lock_guard lock(_mutex);
    _refusals[action] = reason;
}

// Clubs.

JsonObject Backend::ClubOf(int64_t player) {
    const std::lock_guard lock(_mutex);
    const auto id = Json::GetValue<std::string>(_records["player_" + std::to_string(player)], "club");
    const JsonValue* club = _records["groups"].Find(id);
    return club ? club->As<JsonObject>() : JsonObject();
}

// `cChatNames` is the record that maps each chat name to its club and player. `cChatName` is the field of a player's
// record that contains the player's chat name.
static constexpr const char *cChatNames = "chat_names", *cChatName = "chat_name";

// Sets the player's club. Each member gets a different name for the club's chat, because chat requests only contain
// this name, and don't identify the player.
void Backend::SetClub(const JsonValue& id) {
    if (Player()["club"] == id) return;
    _records.Edit(cChatNames).Remove(Json::GetValue<std::string>(Player(), cChatName));
    for (const char* former : {"club", cChatName}) Player().Remove(former);
    if (id.IsNull()) return;
    const std::string name = "chat:" + NewToken();
    _records.Edit(cChatNames).Set(name, JsonObject{{"club", id}, {"player", _player}});
    Player().Set("club", id);
    Player().Set(cChatName, name);
}

// Returns the current player's club, with the player's own name for the chat. Players who aren't members can't read the
// chat.
JsonObject Backend::ClubAsSeenByPlayer() {
    JsonObject club = ClubOf(_player);
    if (club.IsEmpty()) return club;
    const JsonValue& name = Player()[cChatName];
    if (!IsMember(club, _player))
        club.Set("chat_channel", "closed");
    else if (!name.IsNull()) // null if the player joined before each member had their own name for the chat
        club.Set("chat_channel", name);
    return club;
}

// Returns the new messages in a chat. Removed players receive the messages up to the news of their removal, but no
// later ones.
JsonObject Backend::PollClubChat(const Form& form) {
    const std::string name = FieldIn(form, "chan");
    const JsonValue listener = _records[cChatNames][name];
    if (listener.IsNull()) return PollChat(_records, form); // a chat that belongs to no club
    const JsonValue club = _records["groups"][Json::GetValue<std::string>(listener, "club")];
    Form question = form;
    question["chan"] = Json::GetValue<std::string>(club, "chat_channel");
    JsonObject news = PollChat(_records, question);
    news.Set("chan", name);
    if (IsMember(club, listener["player"].As<int64_t>())) return news;
    JsonArray visible;
    for (const JsonValue& message : news["msgs"].As<JsonArray>())
        if (!visible.IsEmpty() || message["target"] == listener["player"]) visible.Add(message);
    news.Set("msgs", visible);
    return news;
}

// Players.

void Backend::ChangePlayer(const std::string& token, const std::function<void(JsonObject& player)>& change) {
    const std::lock_guard lock(_mutex);
    change(_records.Edit("player_" + std::to_string(FindPlayer(_records, token))));
    _records.Save();
}

JsonObject Backend::CreateSession(const Form& form) {
    const DateTime now = _services.Clock.UtcNow();
    const std::string id = std::to_string(_player);
    JsonObject player = Player();
    const auto json = [&](const char* field) {
        const std::string* text = form.Find(field);
        return text ? JsonValue::Parse(*text) : JsonValue();
    };
    const JsonObject data{{"sid", id},
                          {"name", "NonNull"}, // null would mean that the player's name is taken
                          {"time_coord", json("time_coord")},
                          {"client_params", json("client_params")},
                          {"averageIap2Week", "0"},
                          {"dynamic_hash", ""}, // always empty, because this service has no patches
                          {"country", Statistics::Country()},
                          {"segmented_info", ""},
                          {"schedule", MakeCalendar(now)},
                          {"dll_data", player["dll_data"]}};
    if (!player.Contains("state")) {
        // Tests need the same random results each time. Other services leave the seed empty.
        const std::string seed = Format("{0:X}", now.Ticks());
        const SimResult created(_host.CreateNewPlayerSaveData(seed, id, JsonValue(data).ToJson()));
        if (!created.Success()) return {{"error", created.ErrorOrFailure()}};
        player.Set("state", created.Data);
    }
    const SimResult started = _server.StartSession(id, player["state"].As<std::string>(), data);
    if (!started.Success()) throw InvalidOperationException(started.ErrorOrFailure());
    const std::string session = NewToken(); // a new token ends the player's previous session
    Player().Set("session", session);
    Player().Set("state", started.Data);
    Player().Remove("batch");
    _afterSave.push_back([this, leaving = _player] { _rooms.Leave(leaving); }); // leaves a round on another device
    return {{"session_token", session}, {"sid", id}, {"game_state", started.Data}, {"enable_debug_session", true}};
}

// Applies a batch of commands. If the batch has already been applied, its answer was lost, so the stored answer is
// returned again. Only the latest answer is stored, because the client no longer waits for earlier ones.
JsonObject Backend::Simulate(const Form& form, bool isServerFirst) {
    const auto batch = Parse<int64_t>(form.At("batch_id"));
    const JsonValue state = Player()["state"];
    if (batch <= Json::GetValue<int64_t>(Player(), "batch", -1)) return Player()["answer"].As<JsonObject>();
    const JsonValue club = ClubOf(_player);
    const JsonObject fetch =
        form.Contains("fetch") ? JsonValue::Parse(form.At("fetch")).As<JsonObject>() : JsonObject();
    const SimResult result = isServerFirst ? _server.RunServerFirst(state.As<std::string>(), form.At("commands"), fetch,
                                                                    FetchDocuments(fetch))
                                           : _server.RunCommands(state.As<std::string>(), form.At("commands"));
    if (!result.Success()) {
        Undo();
        QzLogger::LogWarning("Service", "{0}: {1}", _player, result.ErrorOrFailure());
        if (!result.Error.empty() || !isServerFirst)
            return {{"error", result.ErrorCode.empty() ? result.ErrorOrFailure() : result.ErrorCode}};
        Player().Set("batch", batch); // the game continues without the failed command
        Player().Set("answer", JsonObject{{"sync_commands", JsonArray()}, {"failure", result.Failure}});
        return Player()["answer"].As<JsonObject>();
    }
    // If the player has just left the club, the messages go to that club.
    const JsonValue now = ClubOf(_player), &recipient = now["id"].IsNull() ? club : now;
    const auto channel = Json::GetValue<std::string>(recipient, "chat_channel"); // empty if the club no longer exists
    const bool isStaying = IsMember(club, _player) && IsMember(now, _player);
    for (JsonObject& message : std::exchange(_clubMessages, {})) {
        // PostToChat() may drop messages with "by" or "of". A message with a target reports that a member was removed.
        // It must not be dropped, so it gets neither.
        if (message["target"] == 0) message.Set(isStaying ? "by" : "of", _player);
        if (!channel.empty()) PostToChat(_records, channel, message, _services.Clock.UtcNow());
    }
    Player().Set("state", result.Data);
    Player().Set("batch", batch);
    Player().Set("answer", result.ResponseMap);
    return result.ResponseMap;
}

// Documents.

// Returns the requested documents. Discards all changes that FetchDocuments() makes to the records.
JsonObject Backend::ReadDocuments(const Form& form) {
    JsonObject documents = FetchDocuments(JsonValue::Parse(form.At("fetch")).As<JsonObject>());
    Undo();
    return documents;
}

JsonObject Backend::FetchDocuments(const JsonObject& requests) {
    return _server.Fetch(
        requests, {{"qzid", _player}, {"groups", JsonObject{{"guild", _club.empty() ? "-1" : _club}}}},
        [this](const std::string& name) { return _shared->FetchSharedValue(name); },
        [this](const std::string& kind, const JsonValue& request) { return FindDocument(kind, request); });
}

JsonValue Backend::FindDocument(const std::string& kind, const JsonValue& request) {
    if (kind == "group") return ClubAsSeenByPlayer();
    if (kind == "group_members") return JsonObject{{"group_members", ClubOf(_player)["members"]}};
    if (kind == "group_scoreboard_entry") return FindClubsEntry(_records, request);
    if (kind == "guild_season_tournament_bucket") return FindClubsBucket(_records, request, _club);
    if (kind == "gamelift_matchmaking_status") return _rooms.StatusOf(_player);
    if (kind == "corvath_player_loyalty") return Player()[cLoyaltyPoints];
    const auto box = Json::GetValue<std::string>(request, "box_id");
    if (!box.empty() && !box.ends_with(":" + std::to_string(_player))) throw InvalidOperationException("Unauthorized");
    if (!box.empty()) DeleteExpiredLetters(_messages, box, _services.Clock.UtcNow());
    const OfflineSharedDataProvider own(_messages, Json::GetValue<JsonObject>(Player(), "documents"));
    JsonValue document = own.FetchExternalValue(kind, request);
    if (kind == "all_messages") AddExpiryTimes(document);
    return document;
}

} // namespace Brackwen::Client::Testing
