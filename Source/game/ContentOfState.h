#pragma once
// How a server opens a player's state if its players use several versions of the content. A stored reference to content
// resolves to the version that is in use when the reference is read, so the version has to be set first:
//
//     OpenState(*store, *versions, state);                       // uses the version that the stored simulation names
//     auto batch = DeserializeFromBase64<SimCommandBatch>(…);    // documents and commands are read from here on
//
// A command may change the version midway. The documents then have to be read again, and so have the commands that are
// left:
//
//     store->Load<MetaSimulation>()->DynamicDataHash = command.VersionHash;
//     ReopenState(*store, *versions);                            // then read the documents and the commands again
//
// A call that knows the version itself, as the start of a session does, uses it and then fills the store.
#include "content/compiler/ProtoDataStore.h"
#include "game/MetaSimulation.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Sim {

struct ContentVersion {
    std::string StaticHash, DynamicHash;
};

// Returns the version that the stored simulation expects, without loading the simulation. Simulations other than the
// player's store it in fields with the same names as MetaSimulation's.
ContentVersion ReadContentVersion(const LazyPersistencyStore& store, const PersistenceID& sim = MetaSimulation::PID());

// Both throw InvalidDCCVersionException if the version isn't loaded. The store holds the state nevertheless, so
// ReadContentVersion() tells which version it was.
void OpenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, std::string_view state,
               const PersistenceID& sim = MetaSimulation::PID());
void ReopenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions,
                 const PersistenceID& sim = MetaSimulation::PID());

} // namespace Brackwen::Sim
