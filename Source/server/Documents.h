#pragma once
// Reads and checks the documents that the service around the server passes in. DOCUMENTS.md describes their forms; a
// document in any other form is refused before it is used. If a gateway's error page were read as "no club", for
// example, the player would be thrown out of the club.
//
//     const JsonObject session = ParseObject(sessionJson);     // an empty string is an empty object
//     RequireSession(session);                                 // FormatException: "'schedule[2].event' has to be a text"
//     RequireDocuments(documents, sharedKeys);
#include "game/shared/SharedKey.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Server {

JsonValue ParseGiven(std::string_view json); // null for an empty string
JsonObject ParseObject(std::string_view json);
JsonObject ObjectOf(const JsonValue& value); // empty for null and an empty list, as some services write it

void RequireSession(const JsonObject& session);
// Checks documents by their names. Those that players share are under "shared_values", by the ids of their keys.
void RequireDocuments(const JsonObject& documents, const SharedKeyRegistry& keys);
void RequireDocument(const std::string& name, const JsonValue& document);

} // namespace Brackwen::Server
