#pragma once
// Functions that open a player's state on a server that has several versions of the content. A stored reference to
// content resolves to the version that is in use when the reference is read, so the version has to be set first:
//
//     OpenState(*store, *versions, state);                       // selects the version that the stored state names
//     auto batch = DeserializeFromBase64<SimCommandBatch>(…);    // documents and commands can be read from here on
//
// If a command changes the version, the documents and the remaining commands have to be read again:
//
//     store->Load<MetaSimulation>()->DynamicDataHash = command.VersionHash;
//     ReopenState(*store, *versions);                            // then read the documents and the remaining commands
//
// Server calls that receive the version, such as the start of a session, pass it to versions->Use() before they fill
// the store.
#include "content/compiler/ProtoDataStore.h"
#include "game/MetaSimulation.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Brackwen::Sim {

struct ContentVersion {
    std::string StaticHash, DynamicHash;
};

// Returns the version that the stored simulation expects, without loading the simulation. `sim` may be any simulation
// whose version fields have the same names as those of MetaSimulation.
ContentVersion ReadContentVersion(const LazyPersistencyStore& store, const PersistenceID& sim = MetaSimulation::PID());

// Both functions throw InvalidDCCVersionException if the version isn't loaded. Even then, the store contains the state,
// so ReadContentVersion() returns the missing version.
void OpenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions, std::string_view state,
               const PersistenceID& sim = MetaSimulation::PID());
void ReopenState(LazyPersistencyStore& store, ProtoDataStore_Multi& versions,
                 const PersistenceID& sim = MetaSimulation::PID());

} // namespace Brackwen::Sim
