#include "game/shared/SessionData.h"

#include "core/logging/QzLogger.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Sim::SessionData {

static constexpr std::string_view cSharedValues = "shared_values";

static const ISharedKey* FindKey(const SharedKeyRegistry& keys, const std::string& name) {
    const std::optional<int32_t> uniqueID = TryParse<int32_t>(name);
    return uniqueID ? keys.Find(*uniqueID) : nullptr;
}

void UpdateDocuments(IPersistencyStore& store, const SharedKeyRegistry& keys, const JsonValue& sessionData) {
    const JsonObject* documents = sessionData.TryAs<JsonObject>();
    if (!documents) return;
    if (const JsonObject* sharedValues = (*documents)[cSharedValues].TryAs<JsonObject>()) {
        for (const auto& [name, json] : *sharedValues) {
            if (const ISharedKey* key = FindKey(keys, name))
                ReplaceDocument(store, key->PersistenceID(), json);
            else
                QzLogger::LogWarning(LogChannel, "Unable to decode shared value key '{0}' so it was dropped.", name);
        }
    }
    for (const auto& [name, json] : *documents)
        if (name != cSharedValues) ReplaceDocument(store, PersistenceID(name), json);
}

// Throws if player state is stored under the id. Otherwise, clients could overwrite the state by requesting a document
// with the same name. Documents are stored as strings, and player state is stored as other types.
static void RejectPlayerState(IPersistencyStore& store, const PersistenceID& id) {
    Value stored;
    if (store.TryLoad<Value>(id, PersistentLoadOp::ReadOnly, stored) && !stored.Is<std::string>())
        throw ArgumentException(Format("'{0}' isn't one of the server's documents", id.Name()));
}

void ReplaceDocument(IPersistencyStore& store, const PersistenceID& id, const JsonValue& json, PersistenceFlags flags) {
    RejectPlayerState(store, id);
    store.Drop(id);
    if (!json.IsNull()) store.Save<Value>(id, Value(json.ToJson()), flags);
}

JsonValue Load(IPersistencyStore& store, const PersistenceID& id) {
    Value json;
    if (!store.TryLoad<Value>(id, PersistentLoadOp::ReadOnly, json)) return {};
    return JsonValue::Parse(json.As<std::string>());
}

void DropSingleUseDocuments(IPersistencyStore& store) {
    for (const ISharedKey* key : {&MetaSharedKeys::PurchaseReceiptVerification,
                                  &MetaSharedKeys::ClaimZidorPassMileStone, &MetaSharedKeys::ClaimZidorPassBonusBank})
        store.Drop(key->PersistenceID());
}

} // namespace Brackwen::Sim::SessionData
