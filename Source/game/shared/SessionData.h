#pragma once
// The documents that the server sent along with a session or a command: they lie in the player's store, as JSON, until
// the next ones come. They are no part of his state.
//
//     SessionData::UpdateDocuments(*store, sharedKeys, reply["session_data"]);
//     const JsonValue guild = SessionData::Load(*store, MetaSharedKeys::Guild.PersistenceID());   // null if there is none
#include "game/shared/SharedKey.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::SessionData {

inline constexpr std::string_view LogChannel = "SessionData";

// {"group": {…}, "shared_values": {"-1093231": {…}}}: by name, or by the id of a shared key.
void UpdateDocuments(IPersistencyStore& store, const SharedKeyRegistry& keys, const JsonValue& sessionData);

// Takes the place of the document that is stored under the id; null only removes that. ArgumentException if what is
// there belongs to the player's state.
void UpdateJson(IPersistencyStore& store, const PersistenceID& id, const JsonValue& json,
                PersistenceFlags flags = PersistenceFlags::SessionData);
JsonValue Load(IPersistencyStore& store, const PersistenceID& id);

} // namespace Brackwen::Sim::SessionData
