#pragma once
// Initializes the serializer: registers all serializable types of this build, and their versions from earlier builds.
//
//     TypeRegistry::SetShippedFiles([&](std::string_view name) { return files.LoadStreamingAssetText(name); });
//     TypeRegistry::RunOnceInitialization();                      // on a client, once all types are listed (Types.h)
//     TypeRegistry::RegisterSerializedTypes(versionMetadata);     // on a server that receives the metadata
//
// A type that hasn't changed since its last recorded version keeps that version's number. If the type or a type that it
// contains has changed, it gets the next number, and data in the old version is converted when it is read. New versions
// must be recorded in data/serialization.json before a build is shipped. The tests list the missing ones, and can add
// them to the file (Tests/serialization/ShippedMetadata.h).
//
// No reader or writer may be active during a registration. Handler caches (TypeHandler.h) created before a registration
// must not be used after it. If a registration fails, all reading and writing throws until another one succeeds.
#include "runtime/json/JsonValue.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization::TypeRegistry {

// Returns the contents of a file that is shipped with the program, or an empty optional if the file doesn't exist.
// There are two such files. "serialization.json" contains the metadata. "versionData" contains pairs of 32-bit
// integers: a type id, and the minimum number for the type's next version.
using ReadShippedFile = std::function<std::optional<std::string>(std::string_view name)>;
void SetShippedFiles(ReadShippedFile read);

// Registers the types unless they are already registered. Logs failures instead of throwing.
void RunOnceInitialization();
void RegisterSerializedTypes();
// If `metadata` is null, all types are in their first version.
void RegisterSerializedTypes(const JsonObject* metadata);

// Returns the versions that this build writes but the metadata lacks, such as "Qz.Game.Player:3". Unversioned types
// (Versioning.h) are omitted.
std::vector<std::string> ListNewVersions();

} // namespace Qz::Serialization::TypeRegistry
