#include "content/compiler/ProtoSources.h"

#include "core/logging/QzLogger.h"
#include "runtime/io/Files.h"

#include <algorithm>
#include <filesystem>

namespace Brackwen::Sim::Proto {

static constexpr std::string_view cChannel = "ProtoData";

static std::vector<std::string> FindJsonFiles(const std::string& folder) {
    if (!std::filesystem::is_directory(folder)) throw ArgumentException(folder + " isn't a folder.");
    std::vector<std::string> paths;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.is_regular_file() && file.path().extension() == ".json") paths.push_back(file.path().string());
    std::ranges::sort(paths);
    return paths;
}

static void ReadSource(const std::string& path, const ProtoTypeRegistry& types, ProtoRawData& raw) {
    JsonValue document;
    try {
        const std::string text = ReadTextFile(path);
        if (text.empty()) return QzLogger::LogNormal(cChannel, "Skipping empty file: {0}", path);
        document = JsonValue::Parse(text, {.uniqueNames = true}); // otherwise, the last of several values would win
        // Non-ASCII characters are allowed only in comments and as escape sequences.
        const auto isForeign = [](char letter) { return static_cast<int8_t>(letter) < 0; };
        if (std::ranges::any_of(text, isForeign) && std::ranges::any_of(document.ToJson(), isForeign))
            QzLogger::LogWarning(cChannel, "{0} contains non-ASCII text.", path);
    } catch (const FormatException& failure) {
        return QzLogger::LogError(cChannel, "Failed to deserialize json file: {0}\n{1}", path, failure.Message());
    } catch (...) {
        return QzLogger::LogError(cChannel, "Failed to read file: {0}. Exception:\n{1}", path,
                                  std::current_exception());
    }
    if (const auto* entries = document.TryAs<JsonObject>()) AddSource(path, *entries, types, raw);
}

void ReadSources(const std::string& folder, const ProtoTypeRegistry& types, ProtoRawData& raw) {
    for (const std::string& path : FindJsonFiles(folder)) ReadSource(path, types, raw);
}

void AddSource(std::string fileName, JsonObject entries, const ProtoTypeRegistry& types, ProtoRawData& raw,
               void (*logError)(std::string_view message)) {
    if (!logError) logError = [](std::string_view message) { QzLogger::LogError(cChannel, message); };
    ProtoSourceFile& file = raw.AddSourceFile(std::move(fileName), entries);
    for (const auto& [key, value] : entries) {
        if (types.IsValidCategory(key)) {
            const auto* category = value.TryAs<JsonObject>();
            if (!category) {
                logError("Expected category entry to be a json object: " + key);
                continue;
            }
            ProtoCategoryRawData& data = raw.AddOrGetCategoryData(key);
            for (const auto& [name, entry] : *category) {
                if (const InstanceIdentifier instance{key, name}; types.IsValidInstanceID(instance))
                    raw.AddInstanceData(file, instance);
                else
                    data.AddEntry(file, name);
            }
        } else if (const InstanceIdentifier instance{{}, key}; types.IsValidInstanceID(instance)) {
            raw.AddInstanceData(file, instance);
        } else {
            logError("Invalid proto category or instance name: " + key);
        }
    }
}

} // namespace Brackwen::Sim::Proto
