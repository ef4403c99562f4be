#pragma once
// The history of all stored types as one document, and the forms it can have.
//
//     VersionData known = CreateVersionData(JsonValue::Parse(text).As<JsonObject>());   // whichever form it has
//     for (const auto& [typeName, versions] : known) …
//     JsonObject document = ToDocument(CollectVersions(), VersionDataFormat::Verbose);  // what this program knows
//
// Verbose:  {"Qz.Game.Player": [{"type_version": 2, …}, {"type_version": 1, …}], …}
// Indexed:  {"versions": [{"Qz.Game.Player:1": 0, "Qz.Game.Card:1": 0}, {"Qz.Game.Player:2": 0}], "types":
//            {"Qz.Game.Player": [{…}], …}}: records that differ in version numbers alone are kept once (VersionSets.h)
#include "serialization/metadata/VersionReferences.h"

namespace Qz::Serialization {

enum class VersionDataFormat : int32_t { Verbose, Flattened, Encoded, Indexed };

// The versions of each type, in the order of the document.
using VersionData = std::vector<std::pair<std::string, std::vector<VersionRecord>>>;

// Throws if the document as a whole is invalid: SerializationException, SerializationDataException, or
// NotSupportedException for the Flattened and Encoded forms, which can neither be read nor written.
VersionData CreateVersionData(const JsonObject& document);
JsonObject ToDocument(const VersionData& data, VersionDataFormat format);

// Whether documents have records of a type. They don't for arrays, instances of generic types and types that the
// registry creates itself: these are derived from others.
bool IsRecorded(const TypeRecord& record);
// What this program knows of all types, newest versions first. Those that `isVersioned` rejects are left out.
VersionData CollectVersions(const IsVersioned& isVersioned = {});

} // namespace Qz::Serialization
