#pragma once
// The documents that the server sends along with a session or a command. They are kept in the player's store, as JSON,
// until the next ones arrive, and aren't part of the player's state.
//
//     SessionData::UpdateDocuments(*store, sharedKeys, reply["session_data"]);
//     const JsonValue guild = SessionData::Load(*store, MetaSharedKeys::Guild.PersistenceID());   // null if there is none
#include "game/shared/SharedKey.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Brackwen::Sim::SessionData {

inline constexpr std::string_view LogChannel = "SessionData";

// Takes {"group": {…}, "shared_values": {"-1093231": {…}}}: documents by name, or by the id of their shared key.
void UpdateDocuments(IPersistencyStore& store, const SharedKeyRegistry& keys, const JsonValue& sessionData);

// Replaces the document that is stored under the id; null only removes it. Throws ArgumentException if the id holds a
// part of the player's state.
void UpdateJson(IPersistencyStore& store, const PersistenceID& id, const JsonValue& json,
                PersistenceFlags flags = PersistenceFlags::SessionData);
JsonValue Load(IPersistencyStore& store, const PersistenceID& id);
// Removes documents that are only valid for one command, such as a verified receipt. Otherwise, the next command would
// use them again if the service sent no new ones.
void DropUsed(IPersistencyStore& store);

} // namespace Brackwen::Sim::SessionData
