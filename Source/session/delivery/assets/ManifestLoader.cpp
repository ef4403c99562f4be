#include "session/delivery/assets/ManifestLoader.h"

#include "core/logging/QzLogger.h"
#include "engine/device/KeptFiles.h"
#include "runtime/io/Files.h"
#include "runtime/text/Format.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

static constexpr const char* cMappingFile = "asset_bundle_mapping_collection.json";

static void LogTime(const std::string& what, const IClock& clock, TimeSpan start) {
    Core::QzLogger::LogNormal("LoginFlow", "[Content] {0} took {1} ms", what,
                              (clock.Elapsed() - start).TotalMilliseconds());
}

static std::string ReadFileIfExists(const std::string& path) { return FileExists(path) ? ReadTextFile(path) : ""; }

Task<std::string> ManifestLoader::Fetch(std::string address) {
    constexpr std::string_view cFile = "file://";
    if (address.starts_with(cFile)) {
        const std::string path = address.substr(cFile.size());
        if (!FileExists(path)) throw FetchAssetManifestException("The file " + path + " does not exist");
        co_return ReadTextFile(path);
    }
    try {
        const auto reply = co_await StartRequestWithRetryAsync(_clock, _http, {.Url = address});
        co_return reply.Content;
    } catch (const FetchConfigException&) {
        throw FetchAssetManifestException("Failed to get the asset manifest at url - " + address,
                                          std::current_exception());
    }
}

static VersionManifests ManifestsOf(const VersionMapping& mapping, const std::string& version) {
    if (const VersionManifests* manifests = mapping.Find(version)) return *manifests;
    throw FetchAssetManifestException("Mapping version not found ver " + version + " and ver default 0.1.0");
}

// Downloads the version mapping, and stores it if it contains this version of the game.
Task<VersionManifests> ManifestLoader::FetchMapping(Ref<ClientConfig> config) {
    const TimeSpan start = _clock.Elapsed();
    const std::string text = co_await Fetch(config->AssetManifestPath);
    LogTime("download version mapping", _clock, start);
    const VersionManifests manifests = ManifestsOf(VersionMapping::Parse(text), _appVersion);
    Engine::TryWriteFileWhole(PathOf(cMappingFile), text);
    co_return manifests;
}

// Returns this version's manifests from the stored mapping, or nullopt if they are missing or can't be read.
std::optional<VersionManifests> ManifestLoader::CachedMapping() const {
    try {
        return ManifestsOf(VersionMapping::Parse(ReadFileIfExists(PathOf(cMappingFile))), _appVersion);
    } catch (const Exception&) {
        return std::nullopt;
    }
}

Task<bool> ManifestLoader::RefreshMapping(Ref<ClientConfig> config, VersionManifests known) {
    try {
        const VersionManifests current = co_await FetchMapping(config);
        co_return known.StableManifest != current.StableManifest || known.LiveopsManifest != current.LiveopsManifest;
    } catch (const Exception& e) {
        Core::QzLogger::LogNormal("LoginFlow", "[Content] The game goes on with the known version mapping: {0}",
                                  e.Message());
    }
    co_return false;
}

Task<> ManifestLoader::LoadManifests(Ref<ClientConfig> config) {
    std::optional<VersionManifests> versions = CachedMapping();
    _hasChanged = versions && !_hasChanged ? RefreshMapping(config, *versions) : CompletedTask(false);
    if (!versions) versions = co_await FetchMapping(config);
    const TimeSpan start = _clock.Elapsed();
    const auto stable = LoadManifest(STABLE_MANIFEST, versions->StableManifest, config->AssetUrlBase);
    const auto liveops = LoadManifest(LIVEOPS_MANIFEST, versions->LiveopsManifest, config->AssetUrlBase);
    co_await WhenAll({stable, liveops});
    LogTime("load all asset manifest from version mapping", _clock, start);
    _assets->RemoteManifest[STABLE_MANIFEST] = stable.Result();
    _assets->RemoteManifest[LIVEOPS_MANIFEST] = liveops.Result();
}

// The hash is written last, so that a partially written manifest is never used.
Task<Ref<AssetManifest>> ManifestLoader::LoadManifest(std::string name, std::string hash, std::string urlBase) {
    const std::string path = PathOf(Format("asset_manifest_{0}.json", name));
    const std::string hashPath = PathOf(Format("hash_asset_manifest_{0}.txt", name));
    if (const std::string text = ReadFileIfExists(path); !text.empty() && ReadFileIfExists(hashPath) == hash) {
        try {
            co_return AssetManifest::Create(text);
        } catch (const Exception& e) {
            Core::QzLogger::LogError("LoginFlow", "{0} is fetched again: {1}", path, e.Message());
        }
    }
    const TimeSpan start = _clock.Elapsed();
    const std::string text = co_await Fetch(urlBase + "/" + hash);
    const Ref<AssetManifest> manifest = AssetManifest::Create(text);
    if (Engine::TryWriteFileWhole(hashPath, "") && Engine::TryWriteFileWhole(path, text))
        Engine::TryWriteFileWhole(hashPath, hash);
    LogTime("content manifest " + name, _clock, start);
    co_return manifest;
}

} // namespace Brackwen::Client
