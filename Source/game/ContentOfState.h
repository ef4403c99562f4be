#pragma once
// These functions open a player's state on a server that has several versions of the content. A stored reference to
// content resolves to the version that is in use when the reference is read, so the version has to be set first:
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
// A server call that is told the version, such as the start of a session, passes it to versions->Use(), and then fills
// the store.
#include "content/compiler/ProtoDataStore.h"
#include "game/MetaSimulation.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Sim {

struct ContentVersion {
    std::string StaticHash, DynamicHash;
};

// Returns the version that the stored simulation expects, without loading the simulation. `sim` may be any simulation
// that stores the version in fields with the same names as MetaSimulation's.
ContentVersion ReadContentVersion(const LazyPersistencyStore& store, const PersistenceID& sim = MetaSimulation::PID());

// Both throw InvalidDCCVersionException if the version isn't loaded. The store holds the state nevertheless, so
// ReadContentVersion() tells which version it was.
void OpenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, std::string_view state,
               const PersistenceID& sim = MetaSimulation::PID());
void ReopenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions,
                 const PersistenceID& sim = MetaSimulation::PID());

} // namespace Brackwen::Sim
