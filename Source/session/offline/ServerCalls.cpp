#include "session/offline/ServerCalls.h"

#include "core/config/Json.h"
#include "core/hashing/FNVHasher.h"
#include "session/SessionExceptions.h"

namespace Brackwen::Client {

static constexpr std::string_view cShared = "shared_values";

static JsonValue RequireData(const SimResult& result) {
    if (!result.Success()) throw OfflineServerException(result.ErrorOrFailure());
    return result.Data;
}

SimResult ServerCalls::RunServerActions(std::string_view answer) const {
    SimResult result(answer);
    Actions.HandleServerActions(result);
    return result;
}

SimResult ServerCalls::StartSession(const std::string& player, const std::string& state, const JsonObject& data) const {
    return RunServerActions(Host.StartSession(player, state, JsonValue(data).ToJson(), ""));
}

SimResult ServerCalls::RunCommands(const std::string& state, const std::string& batch,
                                   const std::string& additionalData) const {
    return RunServerActions(Host.RunSimCommands(state, batch, additionalData));
}

// Replaces the state, or the state hash, that the server has recorded after the command. That record was made before
// the changed documents were added to the state.
static void CorrectRecord(JsonObject& response, const std::string& state) {
    const auto correct = [&](std::string_view list, const auto& record) {
        const JsonArray* records = response[list].TryAs<JsonArray>();
        if (!records || records->IsEmpty()) return;
        response.Edit(list).Edit<JsonArray>().Edit().front() =
            record(LazyPersistencyStore::FilterEncodedPersistencyData(
                state, PersistenceFlags::None, PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized));
    };
    correct("state_data", [](const std::string& text) { return text; });
    correct("state_hashes", [](const std::string& text) { return Hashing::HashingExt::FNVHash(text); });
}

// Replaces documents with those in `others`. Shared documents are replaced individually: if they aren't in `others`,
// they are kept.
static void Replace(JsonObject& documents, const JsonObject& others) {
    for (const auto& [kind, document] : others) {
        if (kind != cShared || !documents.Contains(cShared)) {
            documents.Set(kind, document);
            continue;
        }
        auto& shared = documents.Edit(cShared).Edit<JsonObject>();
        for (const auto& [id, each] : document.As<JsonObject>()) shared.Set(id, each);
    }
}

SimResult ServerCalls::RunServerFirst(const std::string& state, const std::string& batch, const JsonObject& fetch,
                                      const JsonObject& documents) const {
    const auto update = [this](const std::string& known, const JsonObject& changed) {
        if (changed.IsEmpty()) return known;
        return RequireData(SimResult(Host.UpdateSessionData(known, JsonValue(changed).ToJson()))).As<std::string>();
    };
    const JsonValue additionalFetch = JsonObject{{"fetch", fetch}};
    SimResult result = RunCommands(update(state, documents), batch, fetch.IsEmpty() ? "" : additionalFetch.ToJson());
    if (!result.Success()) return result;
    // Rejects commands that the server doesn't apply first. The server wouldn't validate the documents that were
    // fetched for such a command, and fetching some of these documents claims them.
    if (!result.ResponseMap.Contains("sync_commands")) {
        result.Error = "The server doesn't apply such a command first.";
        return result;
    }

    const auto changed = Json::GetValue<JsonObject>(result.ResponseMap, "session_data");
    const std::string next = update(result.Data.As<std::string>(), changed);
    CorrectRecord(result.ResponseMap, next);
    result.Data = next;
    // The client runs the command, too, so it gets the documents as they were before the command.
    JsonObject clientDocuments = changed;
    Replace(clientDocuments, documents);
    if (!clientDocuments.IsEmpty()) result.ResponseMap.Set("session_data", clientDocuments);
    return result;
}

JsonObject ServerCalls::Fetch(const JsonObject& requests, const JsonObject& player, const FindShared& shared,
                              const FindOther& other) const {
    JsonObject fetched;
    for (const auto& [kind, request] : requests) {
        if (kind != cShared) {
            fetched.Set(kind, other(kind, request));
            continue;
        }
        const JsonValue names =
            RequireData(SimResult(Host.DecodeSharedValueKeys(request.ToJson(), JsonValue(player).ToJson())));
        JsonObject values;
        for (const auto& [id, name] : names.As<JsonObject>()) values.Set(id, shared(name.As<std::string>()));
        fetched.Set(cShared, values);
    }
    return fetched;
}

} // namespace Brackwen::Client
