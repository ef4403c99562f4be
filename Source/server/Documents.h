#pragma once
// What the service around the server hands over. DOCUMENTS.md has the form of each document; what has another one is
// refused before it counts. Taken for nothing, a gateway's page in place of a club would throw its member out.
//
//     const JsonObject session = ParseObject(sessionJson);     // an empty text is an empty object
//     RequireSession(session);                                 // FormatException: "'schedule[2].event' has to be a text"
//     RequireDocuments(documents, sharedKeys);
#include "game/shared/SharedKey.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Server {

JsonValue ParseGiven(std::string_view json); // null for an empty text
JsonObject ParseObject(std::string_view json);
JsonObject ObjectOf(const JsonValue& value); // empty for null and an empty list, as some services write it

void RequireSession(const JsonObject& session);
// By their names. Those that players share are below "shared_values", by the ids of their keys.
void RequireDocuments(const JsonObject& documents, const SharedKeyRegistry& keys);
void RequireDocument(const std::string& name, const JsonValue& document);

} // namespace Brackwen::Server
