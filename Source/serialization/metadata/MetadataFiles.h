#pragma once
// Metadata documents as text and as files (VersionData.h says what is in them).
//
//     std::string text = SerializationUtil::CreateMetaData();            // all types that this program can store
//     SerializationUtil::WriteMetaDataToFiles("versions");               // "versions/Qz.Game.Player.json", …
//     JsonObject metadata = SerializationUtil::LoadMetaDataFromFiles("versions");
//     TypeRegistry::RegisterSerializedTypes(&metadata);
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization::SerializationUtil {

std::string CreateMetaData(const IsVersioned& isVersioned = {});
void WriteMetaDataToFiles(const std::string& directory); // creates the directory if it doesn't exist

// If the text isn't a JSON object, logs that with the path and returns an empty optional.
std::optional<JsonObject> LoadMetaData(std::string_view json, const std::string& path);
std::optional<JsonObject> LoadMetaData(const std::string& path); // empty if there is no such file
// Files that don't contain a list of versions are logged and skipped.
JsonObject LoadMetaDataFromFiles(const std::string& directory);

} // namespace Qz::Serialization::SerializationUtil
