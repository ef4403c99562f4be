#pragma once
// How a server opens the state of a player where its players use several versions of the content. A stored reference to
// content leads to the version that is in use when it is read. So the version comes before all else:
//
//     OpenState(*store, *versions, state);                       // uses the version that the stored simulation names
//     auto batch = DeserializeFromBase64<SimCommandBatch>(…);    // documents and commands are read from here on
//
// A command may change the version midway. The documents then have to be read again, and so have the commands that are
// left:
//
//     store->Load<MetaSimulation>()->DynamicDataHash = command.VersionHash;
//     ReopenState(*store, *versions);                            // drop what came from the store or the batch before
//
// A call that knows the version itself, as the start of a session does, uses it and then fills the store.
#include "content/compiler/ProtoDataStore.h"
#include "game/MetaSimulation.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Sim {

struct ContentVersion {
    std::string StaticHash, DynamicHash;
};

// What the store's simulation expects, without loading it. Other simulations than the player's store it in fields of
// the same names as MetaSimulation.
ContentVersion ReadContentVersion(const LazyPersistencyStore& store, const PersistenceID& sim = MetaSimulation::PID());

// Both raise InvalidDCCVersionException if the version isn't loaded. The store has the state nevertheless, so that
// ReadContentVersion() tells which one it was.
void OpenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, std::string_view state,
               const PersistenceID& sim = MetaSimulation::PID());
void ReopenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions,
                 const PersistenceID& sim = MetaSimulation::PID());

} // namespace Brackwen::Sim
