#pragma once
// Documents that the server sends along with a session or a command. They are stored as JSON in the player's store
// until newer ones arrive. They aren't part of the player's state.
//
//     SessionData::UpdateDocuments(*store, sharedKeys, reply["session_data"]);
//     const JsonValue guild = SessionData::Load(*store, MetaSharedKeys::Guild.PersistenceID());  // null if absent
#include "game/shared/SharedKey.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::SessionData {

inline constexpr std::string_view LogChannel = "SessionData";

// Stores the documents in {"group": {…}, "shared_values": {"-1093231": {…}}}. Shared values are listed by key id.
void UpdateDocuments(IPersistencyStore& store, const SharedKeyRegistry& keys, const JsonValue& sessionData);

// Replaces the document that is stored under the id, or removes the document if `json` is null. Throws
// ArgumentException if player state is stored under the id.
void ReplaceDocument(IPersistencyStore& store, const PersistenceID& id, const JsonValue& json,
                     PersistenceFlags flags = PersistenceFlags::SessionData);
JsonValue Load(IPersistencyStore& store, const PersistenceID& id);
// Removes documents that are only valid for one command, such as a verified receipt. Otherwise, the next command would
// reuse them if no new ones arrived.
void DropSingleUseDocuments(IPersistencyStore& store);

} // namespace Brackwen::Sim::SessionData
