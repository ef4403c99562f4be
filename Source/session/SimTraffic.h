#pragma once
// Reads and writes the messages between the client's simulation and its server, with or without a network.
//
//     fields.Set("commands", traffic.Encode(batch));
//     const ServerFirstResponse response = traffic.ReadServerFirst(reply);     // also stores the reply's documents
#include "content/IProtoResolver.h"
#include "session/IMetaSimSession.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Client {

class SimTraffic {
public:
    // The member of a message that contains the shared documents, each named by the id of its key.
    static constexpr std::string_view cSharedValues = "shared_values";

    // Pass the client's own content and store: commands that are read refer to this content, and documents go into this
    // store.
    SimTraffic(const Ref<IProtoResolver>& content, Ref<LazyPersistencyStore> store);

    const Ref<LazyPersistencyStore>& Store() const noexcept { return _store; }

    std::string Encode(const SimCommandBatch& batch) const;
    // Throws InvalidOperationException if `reply` doesn't answer a command.
    ServerFirstResponse ReadServerFirst(const JsonValue& reply) const;
    // Reads {"shared_values": {"-1093231": …}, "group": …}. `keys` contains the key for each of these names.
    FetchedValues ReadFetched(const JsonObject& documents, const FetchKeyMapping& keys, FetchOption option) const;

private:
    const Ref<Serialization::TypeHandler::Cache> _commands;
    const Ref<LazyPersistencyStore> _store;
    SharedKeyRegistry _sharedKeys;
};

} // namespace Brackwen::Client
