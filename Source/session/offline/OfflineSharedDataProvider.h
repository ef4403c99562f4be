#pragma once
// The offline server's documents. On a real server, several players would share them. EndTransaction() applies the
// documents that were committed since StartTransaction(). Without it, the next StartTransaction() discards them.
//
//     documents.StartTransaction();
//     documents.CommitSharedValue("guild:requests:5", json);
//     if (const std::optional<JsonObject> all = documents.GetAllIfChanged()) Save(*all);
//     documents.EndTransaction();
#include "session/offline/OfflineMessages.h"

#include <optional>

namespace Brackwen::Client {

class OfflineSharedDataProvider {
public:
    OfflineSharedDataProvider(OfflineMessages messages, JsonObject documents)
        : _messages(std::move(messages)), _sharedValues(std::move(documents)) {}

    void StartTransaction() { _transactionalCommits = {}; }
    std::optional<JsonObject> GetAllIfChanged() const; // all documents, or nullopt if nothing was committed
    void EndTransaction();

    JsonValue FetchSharedValue(std::string_view docKey) const; // null if there is no such document
    void CommitSharedValue(const std::string& docKey, JsonValue value) {
        _transactionalCommits.Set(docKey, std::move(value));
    }
    // Returns a document that the server generates on request. `request` contains its parameters.
    JsonValue FetchExternalValue(std::string_view docKey, const JsonValue& request) const;

private:
    OfflineMessages _messages;
    JsonObject _sharedValues;
    JsonObject _transactionalCommits;
};

} // namespace Brackwen::Client
