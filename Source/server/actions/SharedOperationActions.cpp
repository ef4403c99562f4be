// Changes to documents that players share. The backend locks the documents, and then lets the server change them
// (ServerHost::ExecuteSharedStateOperation).
#include "serialization/SerializationUtil.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

namespace {

// Sets a member of an object. The object is null as long as it has no members.
void SetMember(JsonValue& object, std::string_view key, JsonValue value) {
    if (object.IsNull()) object = JsonObject();
    object.Edit<JsonObject>().Set(key, std::move(value));
}

// The documents that the backend has to lock and fetch for an operation, identified by the names that the backend uses.
struct Documents {
    const SharedKeyExternalIDs& player;
    JsonValue ids, lock, fetch;

    std::string RegisterName(const ISharedKeyFetchRequest& request) {
        std::string name = request.FormatDocumentKey(player);
        SetMember(ids, name, request.SharedKey().UniqueID());
        return name;
    }
    void Lock(const FetchRequest& request) {
        const std::string name = RegisterName(dynamic_cast<const ISharedKeyFetchRequest&>(request));
        if (lock[name].Is<int64_t>()) throw InvalidOperationException(Format("'{0}' is locked twice", name));
        SetMember(lock, name, 0);
    }
    void Fetch(const FetchRequest& request) {
        const auto* shared = dynamic_cast<const ISharedKeyFetchRequest*>(&request);
        if (!shared) return;
        if (fetch.IsNull()) fetch = JsonArray();
        fetch.Edit<JsonArray>().Add(RegisterName(*shared));
    }
};

void RequestOperation(const RequestSharedValueOp& request, ServerActionHandler& actions) {
    const ISharedValueOperationCommand& command = *request.SharedOpCommand;
    const auto handler = actions.Operations().TryGetHandler(command);
    if (!handler) return;
    const MetaSimulation& sim = actions.MetaSim();
    const SharedKeyExternalIDs player = sim.SharedExternalIDs();
    Documents documents{player};
    for (const Ref<FetchRequest>& each : handler->MakeLockRequests(command)) documents.Lock(*each);
    for (const Ref<FetchRequest>& each : handler->MakeFetchRequests(command)) documents.Fetch(*each);
    JsonObject operation{{"external_fetch", nullptr},
                         {"fetch", documents.fetch},
                         {"lock", documents.lock},
                         {"ids", documents.ids},
                         {"command", Serialization::SerializationUtil::SerializeToBase64(request.SharedOpCommand)},
                         {"session_data_key", "shared_values"},
                         {"static_hash", sim.StaticDataHash},
                         {"dynamic_hash", sim.DynamicDataHash}};
    if (handler->IsSimCommitDependent(command))
        actions.SetDependentAction("modify_shared_state", std::move(operation));
    else
        actions.Add("modify_shared_state", std::move(operation));
}

} // namespace

static const ServerActionRow cSharedOperationActions[] = {HandledBy(&RequestOperation)};

std::span<const ServerActionRow> SharedOperationActions() { return cSharedOperationActions; }

} // namespace Brackwen::Server
