// The server calls for documents that several players share. The caller stores the documents, and locks them while an
// operation changes them.
#include "core/config/Json.h"
#include "runtime/text/Parse.h"
#include "serialization/SerializationUtil.h"
#include "server/Documents.h"
#include "server/ServerHost.h"

namespace Brackwen::Server {

using namespace Serialization::SerializationUtil;

static const ISharedKey& FindKey(const SharedKeyRegistry& keys, const JsonValue& ids, const std::string& document) {
    int32_t id = 0;
    if (!Json::TryGetValue(ids, document, id))
        throw KeyNotFoundException(Format("The operation has no id for the document '{0}'", document));
    return keys[id];
}

std::string ServerHost::ExecuteSharedStateOperation(Text operationJson, Text recordsJson, Text fetchJson) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        const JsonValue operation = JsonValue::Parse(operationJson);
        // The documents may refer to content that only exists in the player's patch.
        const ContentVersion version{Json::GetValue<std::string>(operation, "static_hash"),
                                     Json::GetValue<std::string>(operation, "dynamic_hash")};
        const bool isKnown = _versions->Store->Has(version.StaticHash, version.DynamicHash);
        if (!isKnown && _versions->Store->Has(version.StaticHash, "")) return ResultEnvelope::InvalidVersion(version);
        Player().Use(isKnown ? version : ContentVersion{_versions->StaticHash(), ""});
        const JsonValue &ids = operation["ids"], &lock = operation["lock"];
        const SharedValueViewResolver& views = *Player().Shared.SharedViews;
        SharedViews locked, fetched;
        std::vector<std::pair<std::string, const ISharedKey*>> lockedDocuments;
        const auto add = [&](const std::string& document, const JsonValue& json, bool isLocked) {
            const ISharedKey& key = FindKey(Player().SharedKeys, ids, document);
            if (locked.Contains(&key) || fetched.Contains(&key))
                throw ArgumentException(Format("There are two documents for '{0}'", key.ToString()));
            RequireDocument(key.PersistenceID().Name(), json);
            (isLocked ? locked : fetched).Add(&key, views.ResolveView(key, json));
            if (isLocked) lockedDocuments.emplace_back(document, &key);
        };
        for (const auto& [document, json] : ParseObject(recordsJson))
            add(document, json, lock.As<JsonObject>().Contains(document));
        for (const auto& [document, json] : ParseObject(fetchJson)) add(document, json, false);

        const auto command = DeserializeFromBase64<Ref<ISharedValueOperationCommand>>(
            operation["command"].As<std::string>(), Player().Messages, false);
        if (!command) throw ArgumentException("The operation has no command");
        const auto handler = Player().SharedOperations->TryGetHandler(*command);
        if (!handler)
            throw InvalidOperationException(Format("Couldn't find handler for command '{0}' ({1})",
                                                   command.AsObject()->ToString(), command.AsObject()->GetType()));
        const SharedOperationResult result = handler->Handle(*command, locked, fetched);

        JsonArray keys;
        if (const auto* known = ids.TryAs<JsonObject>())
            for (const auto& [document, id] : *known) keys.Add(document);
        JsonObject data{{"failed", result.IsFailure()},
                        {"session_data_keys", keys},
                        {"results", JsonObject{{"op_result", SerializeToBase64(result)}}}};
        if (!locked.IsEmpty() && !result.IsFailure()) {
            JsonObject modified;
            for (const auto& [document, key] : lockedDocuments)
                modified.Set(document, views.ToJson(*key, locked.At(key)));
            data.Set("modified", modified);
        }
        return {.data = data};
    });
}

std::string ServerHost::DecodeSharedValueKeys(Text sharedKeysJson, Text externalIDsJson) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        const auto player = SharedKeyExternalIDs::FromJson(JsonValue::Parse(externalIDsJson));
        const auto keys = JsonValue::Parse(sharedKeysJson).As<JsonObject>();
        JsonObject documents;
        for (const auto& [id, payload] : keys) {
            const ISharedKey& key = Player().SharedKeys[Parse<int32_t>(id)];
            documents.Set(id, key.Decode(player, payload.IsNull() ? "" : payload.As<std::string>()));
        }
        return {.data = documents};
    });
}

} // namespace Brackwen::Server
