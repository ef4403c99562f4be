#include "session/SimTraffic.h"

#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SessionData.h"
#include "serialization/SerializationUtil.h"

namespace Brackwen::Client {

namespace SerializationUtil = Serialization::SerializationUtil;

SimTraffic::SimTraffic(const Ref<IProtoResolver>& content, Ref<LazyPersistencyStore> store)
    : _commandTypes(Serialization::TypeHandler::Cache::Global()->CreateCache()), _store(std::move(store)) {
    TryRegisterLoad(*_commandTypes, content);
    MetaSharedKeys::RegisterKeys(_sharedKeys);
}

std::string SimTraffic::Encode(const SimCommandBatch& batch) const {
    return SerializationUtil::SerializeToBase64(batch, _commandTypes);
}

ServerFirstResponse SimTraffic::ReadServerFirst(const JsonValue& reply) const {
    if (!reply["sync_commands"].Is<JsonArray>())
        throw InvalidOperationException(
            "Expected server first response to contain at least one synchronization object in the response");
    ServerFirstResponse response;
    const JsonValue& results = reply["results"];
    for (const JsonValue* commands : {&reply["sync_commands"], &results["sync_commands"]})
        if (const JsonArray* all = commands->TryAs<JsonArray>())
            for (const JsonValue& command : *all)
                response.SyncCommands.push_back(SerializationUtil::DeserializeFromBase64<Ref<ISimCommand>>(
                    command.As<std::string>(), _commandTypes, false));
    if (const std::string* outcome = results["op_result"].TryAs<std::string>(); outcome && !outcome->empty())
        response.SharedOpResult = SerializationUtil::DeserializeFromBase64<SharedOperationResult>(*outcome, false);
    response.SessionData = reply["session_data"];
    if (const std::string* failure = reply["failure"].TryAs<std::string>()) response.FailureMessage = *failure;
    // The server also drops the documents that were only valid for one command.
    Sim::SessionData::DropSingleUseDocuments(*_store);
    Sim::SessionData::UpdateDocuments(*_store, _sharedKeys, response.SessionData);
    return response;
}

FetchedValues SimTraffic::ReadFetched(const JsonObject& documents, const FetchKeyMapping& keys,
                                      FetchOption option) const {
    FetchedValues values;
    if (const JsonObject* shared = documents[cSharedValues].TryAs<JsonObject>())
        for (const auto& [name, value] : *shared) values.Add(keys.At(name), value);
    for (const auto& [name, value] : documents)
        if (name != cSharedValues) values.Add(keys.At(name), value);
    if (option == FetchOption::SynchronizePersistence)
        for (const auto& [key, value] : values) Sim::SessionData::ReplaceDocument(*_store, key->PersistenceID(), value);
    return values;
}

} // namespace Brackwen::Client
