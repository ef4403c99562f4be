#include "session/offline/OfflineServerActions.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "server/ServerHost.h"

namespace Brackwen::Client {

namespace {

using Outcome = OfflineServerActions::Outcome;
using Records = OfflineServerActions::Records;

JsonValue NullIfEmpty(const JsonObject& object) { return object.IsEmpty() ? JsonValue() : object; }

// Deletes the messages only after the player's state has been stored, so that their rewards can't get lost. If a
// message can't be deleted, its reward still isn't granted a second time.
Outcome DeleteMessages(const Records& records, const JsonValue& parameter) {
    const std::string& box = parameter["box_id"].As<std::string>();
    std::vector<std::string> messages;
    if (const JsonValue& listed = parameter["msg_ids"]; !listed.IsNull())
        for (const JsonValue& message : listed.As<JsonArray>()) messages.push_back(message.As<std::string>());
    else
        messages = records.Messages.Names(box);
    records.AfterSave([boxes = records.Messages, box, messages] {
        for (const std::string& message : messages) boxes.Delete(box, message);
    });
    return {};
}

Outcome ModifySharedState(OfflineSharedDataProvider& documents, Server::ServerHost& host, const JsonValue& operation) {
    JsonObject fetched, locked;
    if (const JsonObject* external = operation["external_fetch"].TryAs<JsonObject>())
        for (const auto& [key, request] : *external) fetched.Set(key, documents.FetchExternalValue(key, request));
    if (const JsonObject* shared = operation["fetch"].TryAs<JsonObject>())
        for (const auto& [key, request] : *shared) fetched.Set(key, documents.FetchSharedValue(key));
    if (const JsonObject* locks = operation["lock"].TryAs<JsonObject>())
        for (const auto& [key, request] : *locks) locked.Set(key, documents.FetchSharedValue(key));

    const SimResult result(host.ExecuteSharedStateOperation(operation.ToJson(), NullIfEmpty(locked).ToJson(),
                                                            NullIfEmpty(fetched).ToJson()));
    if (!result.Error.empty()) {
        QzLogger::LogError("RemoteSim", "A shared document can't be changed: {0}", result.Error);
        return {.IsDone = false};
    }
    const JsonValue& modified = result.Data["modified"];
    JsonObject sessionDocuments;
    for (const JsonValue& name : result.Data["session_data_keys"].As<JsonArray>()) {
        const std::string& key = name.As<std::string>();
        const JsonValue& latest = !modified[key].IsNull() ? modified[key]
                                  : locked.Contains(key)  ? locked[key]
                                                          : fetched[key];
        sessionDocuments.Set(operation["ids"][key].ToJson(), latest);
    }
    Outcome outcome{result.Success(), {}, JsonObject{{"shared_values", sessionDocuments}}, result.Data["results"]};
    if (const JsonObject* changes = modified.TryAs<JsonObject>(); changes && outcome.IsDone)
        for (const auto& [key, value] : *changes) documents.CommitSharedValue(key, value);
    return outcome;
}

// Documents in the outcome replace earlier documents of the same name. Lists of results are concatenated.
void MergeInto(JsonObject& response, const Outcome& outcome) {
    if (const JsonObject* latest = outcome.SessionData.TryAs<JsonObject>()) {
        JsonObject documents = *latest;
        for (const auto& [key, value] : Json::GetValue<JsonObject>(response, "session_data"))
            if (!documents.Contains(key)) documents.Set(key, value);
        response.Set("session_data", documents);
    }
    if (const JsonObject* latest = outcome.Response.TryAs<JsonObject>()) {
        JsonObject results = Json::GetValue<JsonObject>(response, "results");
        for (const auto& [key, value] : *latest) {
            const JsonArray* earlier = results[key].TryAs<JsonArray>();
            JsonArray joined = earlier ? *earlier : JsonArray();
            if (earlier)
                for (const JsonValue& item : value.As<JsonArray>()) joined.Add(item);
            results.Set(key, earlier ? JsonValue(joined) : value);
        }
        response.Set("results", results);
    }
}

} // namespace

OfflineServerActions::Handler OfflineServerActions::CreateLoggingHandler(std::string action) {
    return [action = std::move(action)](const std::string&, const JsonValue& parameter) {
        QzLogger::LogVerbose("NullOfflineServerActionHandler", "action: {0}, parameters: {1}", action, parameter);
        return Outcome();
    };
}

void OfflineServerActions::RegisterDefaults(const Records& records, Server::ServerHost& host) {
    _handlers.TryAdd("modify_shared_state",
                     [find = records.Documents, &host](const std::string&, const JsonValue& parameter) {
                         return ModifySharedState(find(), host, parameter);
                     });
    for (const char* action : {"delete_messages", "delete_all_messages"})
        _handlers.TryAdd(action, [records](const std::string&, const JsonValue& parameter) {
            return DeleteMessages(records, parameter);
        });
    for (const char* action :
         {"set_name", "set_group_name", "update_group", "record_corvath_purchase", "acknowledge_purchase_transaction",
          "pass_point_earned", "zidor_pass_activate", "gamelift_start_matchmaking"})
        _handlers.TryAdd(action, CreateLoggingHandler(action));
}

void OfflineServerActions::HandleServerActions(SimResult& result) const {
    if (!result.Success()) return;
    if (!result.DependentServerAction.IsNull()) HandleDependent(result.DependentServerAction, result);
    if (!result.Success()) return;
    const std::string gameState = result.Data.As<std::string>();
    for (const auto& [action, parameters] : result.ServerActions) {
        const Handler* const handler = _handlers.Find(action);
        const JsonArray* const all = parameters.TryAs<JsonArray>();
        if (!handler || !all) continue;
        for (const JsonValue& parameter : *all) MergeInto(result.ResponseMap, (*handler)(gameState, parameter));
    }
}

void OfflineServerActions::HandleDependent(const JsonValue& action, SimResult& result) const {
    const Handler* const handler = _handlers.Find(action["name"].As<std::string>());
    const Outcome outcome =
        handler ? (*handler)(result.Data.As<std::string>(), action["data"]) : Outcome{.IsDone = false};
    MergeInto(result.ResponseMap, outcome);
    if (!outcome.IsDone)
        result.Failure = outcome.Refusal;
    else if (outcome.GameState)
        result.Data = *outcome.GameState;
}

} // namespace Brackwen::Client
