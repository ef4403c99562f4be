#include "server/ClubTown.h"

#include "game/commands/SimCommand.h"
#include "runtime/Exception.h"
#include "server/Groups.h"

namespace Brackwen::Server {

ClubTown::ClubTown(std::initializer_list<std::string> players) {
    for (const std::string& player : players) {
        _service.Create(player);
        _service.StartSession(player);
        _clients.Add(player, std::make_unique<GameClient>(_service.StateOf(player)));
    }
}

void ClubTown::StartSession(const std::string& player, const JsonObject& data) {
    _service.StartSession(player, data);
    ClientOf(player).Load(_service.StateOf(player));
}

JsonObject ClubTown::ClubOf(const std::string& player) const {
    const std::string* club = _clubs.Find(player);
    const JsonValue* group = club ? _groups.Find(*club) : nullptr;
    return group ? group->As<JsonObject>() : JsonObject();
}

std::string ClubTown::Document(const std::string& prefix) const {
    for (const auto& [name, json] : _documents)
        if (name.starts_with(prefix)) return json.ToJson();
    return {};
}

void ClubTown::Reset(const std::string& player) {
    _service.Edit(player, JsonValue::Parse(R"({"Advanced": {"Reset Gamestate": {}}})"));
    StartSession(player, {});
}

JsonValue ClubTown::Erase(const std::string& player) {
    const std::string& state = _service.StateOf(player);
    JsonObject known;
    const JsonValue asked = GameService::Call("GetErasePlayerFetch", {state});
    for (const auto& [name, request] : asked["data"].As<JsonObject>())
        if (name == "group") known.Set(name, ClubOf(player));
    const JsonValue updated = GameService::Call("UpdateSessionData", {state, JsonValue(known).ToJson()});
    return GameService::Call("ErasePlayer", {updated["data"].As<std::string>()})["actions"];
}

// Prepares the documents that the command needs. The service passes them to the server with the command.
void ClubTown::Fetch(const std::string& player, const JsonObject& requests) {
    _service.documents["group"] = ClubOf(player);
    _service.documents["guild_season_tournament_bucket"] = cBucket;
    const std::string* club = _clubs.Find(player);
    const JsonObject ids{{"qzid", player}, {"groups", JsonObject{{"guild", club ? *club : "-1"}}}};
    JsonObject shared;
    if (const JsonValue& keys = requests["shared_values"]; keys.Is<JsonObject>()) {
        const JsonValue names =
            GameService::Call("DecodeSharedValueKeys", {keys.ToJson(), JsonValue(ids).ToJson()})["data"];
        for (const auto& [id, name] : names.As<JsonObject>()) shared.Set(id, _documents[name.As<std::string>()]);
    }
    _service.documents["shared_values"] = shared;
}

JsonValue ClubTown::Send(const std::string& player, const Ref<ISimCommand>& command) {
    GameClient& client = ClientOf(player);
    if (!client.IsServerFirst(*command)) {
        client.Do(command);
        return _service.Send(player, client.TakeBatch());
    }
    const JsonObject requests =
        FormatFetchRequestJson(command.Cast<SimCommand>()->MakeFetchRequests(RefTo(&client.Sim())));
    Fetch(player, requests);
    client.unsent = {New<TimeStampedSimCommand>(client.Sim().Now(), command, 0, 0)};
    const JsonValue answer = _service.SendServerFirst(player, client.TakeBatch(), requests);
    client.Load(_service.StateOf(player));
    return answer;
}

void ClubTown::Perform(const std::string& player, const JsonValue& answer) {
    if (!answer["error"].IsNull()) throw InvalidOperationException(answer["error"].As<std::string>());
    const JsonValue &dependent = answer["dependent_action"], &data = dependent["data"], &actions = answer["actions"];
    const std::string refusal = dependent["name"] == "set_group_name"
                                    ? SetGroupName(_groups, data, player, SystemClock().UtcNow())
                                : dependent["name"] == "update_group" ? UpdateGroup(_groups, data)
                                                                      : "";
    if (!refusal.empty()) throw InvalidOperationException(refusal);
    const auto each = [&](std::string_view action, const auto& work) {
        if (const auto* records = actions[action].TryAs<JsonArray>())
            for (const JsonValue& record : *records) work(record);
    };
    each("modify_shared_state", [&](const JsonValue& record) { ChangeDocuments(record); });
    each("set_group_id", [&](const JsonValue& record) { _clubs[player] = record["id"].As<std::string>(); });
    each("clear_group_id", [&](const JsonValue&) { _clubs.Remove(player); });
    each("post_group_chat", [&](const JsonValue& record) { lastChat = record["payload"]["text"].As<std::string>(); });
}

void ClubTown::ChangeDocuments(const JsonValue& operation) {
    JsonObject locked;
    for (const auto& [name, zero] : operation["lock"].As<JsonObject>()) locked.Set(name, _documents[name]);
    const JsonValue answer =
        GameService::Call("ExecuteSharedStateOperation", {operation.ToJson(), JsonValue(locked).ToJson(), "{}"});
    if (!answer["error"].IsNull()) throw InvalidOperationException(answer["error"].As<std::string>());
    for (const auto& [name, json] : answer["data"]["modified"].As<JsonObject>()) _documents.Set(name, json);
}

} // namespace Brackwen::Server
