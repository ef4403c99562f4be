#include "serialization/metadata/MetadataFiles.h"

#include "core/logging/QzLogger.h"
#include "runtime/Exception.h"
#include "runtime/io/Files.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace Qz::Serialization::SerializationUtil {

using Core::QzLogger;

static constexpr std::string_view cChannel = "Serialization";

// Parses the text that `read` returns. Returns null if `read` throws or the text isn't valid JSON.
template<class Read> static JsonValue TryParse(const Read& read) {
    try {
        return JsonValue::Parse(read());
    } catch (const Exception&) {
        return {};
    }
}

std::string CreateMetaData(const IsVersioned& isVersioned) {
    return JsonValue(ToDocument(CollectVersions(isVersioned), VersionDataFormat::Verbose)).ToJson(true);
}

void WriteMetaDataToFiles(const std::string& directory) {
    std::filesystem::create_directories(directory);
    for (const auto& [typeName, versions] : ToDocument(CollectVersions(), VersionDataFormat::Verbose)) {
        const std::string path = std::filesystem::path(directory) / (typeName + ".json");
        std::ofstream file(path, std::ios::binary);
        file << versions.ToJson(true);
        if (!file.flush()) throw IOException("can't write " + path);
    }
}

std::optional<JsonObject> LoadMetaData(std::string_view json, const std::string& path) {
    const JsonValue metadata = TryParse([&] { return json; });
    if (const JsonObject* object = metadata.TryAs<JsonObject>()) return *object;
    QzLogger::LogError(cChannel, "unable to load serialization metadata from file {0}: bad data", path);
    return std::nullopt;
}

std::optional<JsonObject> LoadMetaData(const std::string& path) {
    if (!FileExists(path)) return std::nullopt;
    return LoadMetaData(ReadTextFile(path), path);
}

JsonObject LoadMetaDataFromFiles(const std::string& directory) {
    std::vector<std::filesystem::path> paths;
    for (const auto& entry : std::filesystem::directory_iterator(directory))
        if (entry.is_regular_file()) paths.push_back(std::filesystem::absolute(entry.path()));
    std::sort(paths.begin(), paths.end());

    JsonObject metadata;
    for (const std::filesystem::path& path : paths) {
        const JsonValue versions = TryParse([&] { return ReadTextFile(path); });
        if (!versions.Is<JsonArray>())
            QzLogger::LogWarning(cChannel, "unable to load serialization meta data from file {0}", path.string());
        else if (metadata.Contains(path.stem().string()))
            throw ArgumentException("two files are called " + path.stem().string(), "directory");
        else
            metadata.Set(path.stem().string(), versions);
    }
    return metadata;
}

} // namespace Qz::Serialization::SerializationUtil
