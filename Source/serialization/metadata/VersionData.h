#pragma once
// The version history of all serialized types as one document, in one of several formats.
//
//     VersionData known = CreateVersionData(JsonValue::Parse(text).As<JsonObject>());   // accepts both formats
//     for (const auto& [typeName, versions] : known) …
//     JsonObject document = ToDocument(CollectVersions(), VersionDataFormat::Verbose);  // what this program knows
//
// Verbose:  {"Qz.Game.Player": [{"type_version": 2, …}, {"type_version": 1, …}], …}
// Indexed:  {"versions": [{"Qz.Game.Player:1": 0, "Qz.Game.Card:1": 0}, {"Qz.Game.Player:2": 0}], "types":
//            {"Qz.Game.Player": [{…}], …}}: records that only differ in version numbers are stored once (VersionSets.h)
#include "serialization/metadata/VersionReferences.h"

namespace Qz::Serialization {

enum class VersionDataFormat : int32_t { Verbose, Flattened, Encoded, Indexed };

// The versions of each type, in document order.
using VersionData = std::vector<std::pair<std::string, std::vector<VersionRecord>>>;

// Throws SerializationException or SerializationDataException if the document is invalid, and NotSupportedException for
// the Flattened and Encoded formats. These can be neither read nor written.
VersionData CreateVersionData(const JsonObject& document);
JsonObject ToDocument(const VersionData& data, VersionDataFormat format);

// Returns whether documents contain records of the type. They contain none for arrays, instances of generic types and
// types that the registry creates itself, because all of these are derived from other types.
bool IsRecorded(const TypeRecord& record);
// Returns all versions that this program knows, the newest first. Types that `isVersioned` rejects are omitted.
VersionData CollectVersions(const IsVersioned& isVersioned = {});

} // namespace Qz::Serialization
