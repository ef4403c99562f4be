#include "session/delivery/configuration/CirraCaches.h"

#include "engine/device/Files.h"
#include "runtime/collections/HashSet.h"
#include "runtime/io/Files.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

namespace fs = std::filesystem;

void CirraActiveCache::AddConfig(const std::string& configId, Ref<CirraConfig> config) {
    if (!config) throw NullReferenceException("Attempt to add Null Config to Active Cirra Cache");
    if (!_activeConfigCache.TryAdd(configId, std::move(config)))
        throw InvalidOperationException("Active config cache already contains item " + configId);
}

Ref<CirraConfig> CirraActiveCache::GetConfig(const Type& kind, std::string_view configId) const {
    const Ref<CirraConfig>& config = _activeConfigCache.At(configId);
    if (!config->GetType().IsA(kind))
        throw InvalidCastException(Format("Error Casting active config with id:{0} to type:{1}, type is {2}", configId,
                                          kind.Name(), config->GetType().Name()));
    return config;
}

std::vector<fs::path> CirraDeviceCache::FindFilesWithPrefix(std::string_view name) const {
    std::vector<fs::path> files;
    std::error_code noFolder;
    for (const fs::directory_entry& entry : fs::directory_iterator(_folder, noFolder)) {
        const std::string found = entry.path().filename();
        if (entry.is_regular_file() && EqualsIgnoringCase(found.substr(0, name.size()), name))
            files.push_back(entry.path());
    }
    return files;
}

std::optional<fs::path> CirraDeviceCache::Find(const std::string& name) const {
    for (const fs::path& file : FindFilesWithPrefix(name))
        if (file.extension() == ".json") return file; // other files are left over from a crash
    return std::nullopt;
}

static std::optional<std::string> Read(const std::optional<fs::path>& file) {
    return file ? std::optional(ReadTextFile(*file)) : std::nullopt;
}

bool CirraDeviceCache::CheckSavedCache(const std::string& configId, const CirraManifestItem& version) const {
    std::error_code ignored;
    fs::create_directories(_folder, ignored); // creates the folder for WriteConfigToSavedCache
    return Find(GetSavedConfigFilePath(configId, version)).has_value();
}

std::optional<std::string> CirraDeviceCache::GetConfigFromSavedCache(const std::string& configId,
                                                                     const CirraManifestItem& version) const {
    return Read(Find(GetSavedConfigFilePath(configId, version)));
}

std::optional<std::string> CirraDeviceCache::TryGetConfigWithPrefix(const std::string& configId) const {
    return Read(Find(GetSavedConfigFilePrefix(configId)));
}

void CirraDeviceCache::WriteConfigToSavedCache(const std::string& configId, const CirraManifestItem& version,
                                               std::string_view rawJson) const {
    const std::string name = GetSavedConfigFilePath(configId, version);
    if (name.find('/') != name.npos) throw IOException(name + " isn't the name of a file.");
    Engine::WriteFileWhole(_folder / name, rawJson);
}

static void Remove(const fs::path& file) {
    std::error_code isGone;
    fs::remove(file, isGone);
}

void CirraDeviceCache::ClearAllExcept(const Dictionary<std::string, CirraManifestItem>& versions) const {
    HashSet<std::string, HashIgnoringCase, EqualIgnoringCase> kept;
    for (const auto& [id, version] : versions) kept.Add(GetSavedConfigFilePath(id, version));
    for (const fs::path& file : FindFilesWithPrefix(""))
        if (!kept.Contains(file.filename().string())) Remove(file);
}

void CirraDeviceCache::ClearSavedCache(const std::string& configId) const {
    for (const fs::path& file : FindFilesWithPrefix(configId)) Remove(file);
}

} // namespace Brackwen::Client
