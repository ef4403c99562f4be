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
void WriteMetaDataToFiles(const std::string& directory); // which is made if it isn't there

// Gives nothing if the text is no JSON object, and logs that with the path.
std::optional<JsonObject> LoadMetaData(std::string_view json, const std::string& path);
std::optional<JsonObject> LoadMetaData(const std::string& path); // nothing if there is no such file
// A file that holds no list of versions is logged and left out.
JsonObject LoadMetaDataFromFiles(const std::string& directory);

} // namespace Qz::Serialization::SerializationUtil
