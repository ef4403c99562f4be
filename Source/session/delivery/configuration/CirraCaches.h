#pragma once
// The configuration caches, from the fastest to the most durable.
//
//     caches->Active.AddConfig("shop", config);                        // objects by case-insensitive id
//     caches->Raw.Add("shop", version, json);                          // the received JSON, in memory
//     caches->Saved.WriteConfigToSavedCache("shop", version, json);    // files, kept across restarts
//     caches->RemoveConfig("shop");                                    // from all three, because it can't be used
#include "session/delivery/configuration/CirraConfig.h"
#include "session/delivery/configuration/CirraManifest.h"

#include <filesystem>

namespace Brackwen::Client {

class CirraActiveCache {
public:
    void AddConfig(const std::string& configId, Ref<CirraConfig> config); // throws if the id is already cached
    bool Check(std::string_view configId) const { return _activeConfigCache.Contains(configId); }
    // Throws KeyNotFoundException if the configuration isn't cached, and InvalidCastException if it has another type.
    Ref<CirraConfig> GetConfig(const Type& kind, std::string_view configId) const;
    void Clear(std::string_view configId) { _activeConfigCache.Remove(configId); }
    void ClearAll() { _activeConfigCache.Clear(); }

private:
    Dictionary<std::string, Ref<CirraConfig>, HashIgnoringCase, EqualIgnoringCase> _activeConfigCache;
};

// Keeps the JSON in memory, in case its file can't be written.
class CirraRawJsonCache {
public:
    void Add(const std::string& configId, const CirraManifestItem& version, std::string json) {
        _rawJsonConfigs[configId] = {version.CacheKey(), std::move(json)};
    }
    std::optional<std::string> Get(std::string_view configId, const CirraManifestItem& version) const {
        const Text* text = _rawJsonConfigs.Find(configId);
        return text && text->version == version.CacheKey() ? std::optional(text->json) : std::nullopt;
    }
    void Remove(std::string_view configId) { _rawJsonConfigs.Remove(configId); }

private:
    struct Text {
        std::string version, json;
    };
    Dictionary<std::string, Text> _rawJsonConfigs;
};

// Stores one file per configuration and version, such as "shop--app-9.json".
class CirraDeviceCache {
public:
    explicit CirraDeviceCache(const std::string& playerFolder, std::string environment = {})
        : _folder(std::filesystem::path(playerFolder) / "cirra/cache"), _environment(std::move(environment)) {}

    bool CheckSavedCache(const std::string& configId, const CirraManifestItem& version) const;
    std::optional<std::string> GetConfigFromSavedCache(const std::string& configId,
                                                       const CirraManifestItem& version) const;
    std::optional<std::string> TryGetConfigWithPrefix(const std::string& configId) const; // returns any saved version
    // Throws IOException if the file can't be written, without leaving a partial file behind.
    void WriteConfigToSavedCache(const std::string& configId, const CirraManifestItem& version,
                                 std::string_view rawJson) const;
    void ClearSavedCache() const { ClearSavedCache(""); }
    void ClearSavedCache(const std::string& configId) const; // also clears all ids that start with `configId`
    void ClearAllExcept(const Dictionary<std::string, CirraManifestItem>& versions) const; // keys: configuration ids

private:
    std::string GetSavedConfigFilePrefix(const std::string& configId) const {
        return configId + "-" + _environment + "-";
    }
    std::string GetSavedConfigFilePath(const std::string& configId, const CirraManifestItem& version) const {
        return GetSavedConfigFilePrefix(configId) + version.CacheKey() + ".json";
    }
    std::vector<std::filesystem::path> FindFilesWithPrefix(std::string_view name) const; // case-insensitive
    std::optional<std::filesystem::path> Find(const std::string& name) const;

    const std::filesystem::path _folder;
    const std::string _environment;
};

class CirraCaches final : public Object {
public:
    explicit CirraCaches(const std::string& playerFolder, std::string environment = {})
        : Saved(playerFolder, std::move(environment)) {}

    void RemoveConfig(const std::string& configId) {
        Saved.ClearSavedCache(configId);
        Raw.Remove(configId);
        Active.Clear(configId);
    }

    CirraActiveCache Active;
    CirraRawJsonCache Raw;
    const CirraDeviceCache Saved;
};

} // namespace Brackwen::Client
