#pragma once
// Reads and writes metadata documents, as text and as files. VersionData.h describes their contents.
//
//     std::string text = SerializationUtil::CreateMetaData();            // all types that this program can serialize
//     SerializationUtil::WriteMetaDataToFiles("versions");               // "versions/Qz.Game.Player.json", …
//     JsonObject metadata = SerializationUtil::LoadMetaDataFromFiles("versions");
//     TypeRegistry::RegisterSerializedTypes(&metadata);
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization::SerializationUtil {

std::string CreateMetaData(const IsVersioned& isVersioned = {});
void WriteMetaDataToFiles(const std::string& directory); // creates the directory if it doesn't exist

// Parses a metadata document. If the text isn't a JSON object, logs an error with `path` and returns an empty optional.
std::optional<JsonObject> LoadMetaData(std::string_view json, const std::string& path);
std::optional<JsonObject> LoadMetaData(const std::string& path); // empty if the file doesn't exist
// Logs a warning for each file that doesn't contain a list of versions, and skips the file.
JsonObject LoadMetaDataFromFiles(const std::string& directory);

} // namespace Qz::Serialization::SerializationUtil
