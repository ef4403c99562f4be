#pragma once
// The start-up of the serializer. It registers the types that this build stores, and the versions that earlier builds
// stored.
//
//     TypeRegistry::SetShippedFiles([&](std::string_view name) { return files.LoadStreamingAssetText(name); });
//     TypeRegistry::RunOnceInitialization();                      // a client, once its libraries listed their types
//     TypeRegistry::RegisterSerializedTypes(versionMetadata);     // a server, which is handed the metadata
//
// A type whose members are still those that were recorded last keeps the number of that version. If something has
// changed in the type, or in a type that it consists of, its new version gets the next number, and data of the old
// version is brought up to date when it is read. Versions are recorded for good before a build is shipped: the tests
// tell which are missing, and add them to data/serialization.json when asked to
// (Tests/serialization/ShippedMetadata.h).
//
// Nothing may be read or written during a registration. Caches of handlers (TypeHandler.h) that were made before a
// registration can't be used after it. If a registration fails, nothing can be read or written until another one
// succeeds.
#include "runtime/json/JsonValue.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization::TypeRegistry {

// Returns the bytes of a file that comes with the program, or an empty optional if there is no such file. Called for
// "serialization.json", the metadata, and for "versionData": any number of pairs of a type id and the lowest number
// that its next version may get, each a 32-bit integer.
using ReadShippedFile = std::function<std::optional<std::string>(std::string_view name)>;
void SetShippedFiles(ReadShippedFile read);

// Does nothing if the types are registered already. Failures are logged.
void RunOnceInitialization();
void RegisterSerializedTypes();
// Without metadata (null), all types are in their first version.
void RegisterSerializedTypes(const JsonObject* metadata);

// Versions that this build writes and the metadata doesn't have: "Qz.Game.Player:3". Only of versioned types
// (Versioning.h).
std::vector<std::string> ListNewVersions();

} // namespace Qz::Serialization::TypeRegistry
