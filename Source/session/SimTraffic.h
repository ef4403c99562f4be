#pragma once
// Encodes and decodes the messages between the client's simulation and its server, both online and offline.
//
//     fields.Set("commands", traffic.Encode(batch));
//     const ServerFirstResponse response = traffic.ReadServerFirst(reply);     // also stores the reply's documents
#include "content/IProtoResolver.h"
#include "session/IMetaSimSession.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Client {

class SimTraffic {
public:
    // The member of a message that contains the shared documents. Each document is named after its key's id.
    static constexpr std::string_view cSharedValues = "shared_values";

    // Takes the client's own content and store: commands that are read refer to `content`, and received documents are
    // saved in `store`.
    SimTraffic(const Ref<IProtoResolver>& content, Ref<LazyPersistencyStore> store);

    const Ref<LazyPersistencyStore>& Store() const noexcept { return _store; }

    std::string Encode(const SimCommandBatch& batch) const;
    // Throws InvalidOperationException if `reply` isn't the response to a command.
    ServerFirstResponse ReadServerFirst(const JsonValue& reply) const;
    // Reads {"shared_values": {"-1093231": …}, "group": …}. `keys` maps each of these names to its key.
    FetchedValues ReadFetched(const JsonObject& documents, const FetchKeyMapping& keys, FetchOption option) const;

private:
    const Ref<Serialization::TypeHandler::Cache> _commandTypes;
    const Ref<LazyPersistencyStore> _store;
    SharedKeyRegistry _sharedKeys;
};

} // namespace Brackwen::Client
