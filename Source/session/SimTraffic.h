#pragma once
// Reads and writes the messages between the client's simulation and its server, with or without a network.
//
//     fields.Set("commands", traffic.Encode(batch));
//     const ServerFirstResponse response = traffic.ReadServerFirst(reply);     // its documents are in the store then
#include "content/IProtoResolver.h"
#include "session/IMetaSimSession.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Client {

class SimTraffic {
public:
    static constexpr std::string_view cSharedValues = "shared_values"; // values that are named by a shared key's id

    // Pass the client's own: messages refer to this content after they are read, and their documents go into this
    // store.
    SimTraffic(const Ref<IProtoResolver>& content, Ref<LazyPersistencyStore> store);

    const Ref<LazyPersistencyStore>& Store() const noexcept { return _store; }

    std::string Encode(const SimCommandBatch& batch) const;
    // Throws InvalidOperationException if the reply isn't one to a command.
    ServerFirstResponse ReadServerFirst(const JsonValue& reply) const;
    // {"shared_values": {"-1093231": …}, "group": …}, as asked for with these keys.
    FetchedValues ReadFetched(const JsonObject& documents, const FetchKeyMapping& keys, FetchOption option) const;

private:
    const Ref<Serialization::TypeHandler::Cache> _commands;
    const Ref<LazyPersistencyStore> _store;
    SharedKeyRegistry _sharedKeys;
};

} // namespace Brackwen::Client
