#pragma once
// Parses and validates the documents that the surrounding service passes to the server. DOCUMENTS.md describes their
// formats. A document in any other format is rejected before it is used. Otherwise, a gateway's error page might be
// read as "no club", for example, and the player would be removed from the club.
//
//     const JsonObject session = ParseObject(sessionJson); // an empty string becomes an empty object
//     RequireSession(session);                             // FormatException: "'schedule[2].event' has to be a string"
//     RequireDocuments(documents, sharedKeys);
#include "game/shared/SharedKey.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Server {

JsonValue ParseOrNull(std::string_view json); // returns null for an empty string
JsonObject ParseObject(std::string_view json);
JsonObject ToObject(const JsonValue& value); // null and an empty list count as an empty object

void RequireSession(const JsonObject& session);
// Validates each document according to its name. "shared_values" contains the documents that players share, by the ids
// of their keys.
void RequireDocuments(const JsonObject& documents, const SharedKeyRegistry& keys);
void RequireDocument(const std::string& name, const JsonValue& document);

} // namespace Brackwen::Server
