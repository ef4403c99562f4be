#pragma once
// Loads the two manifests that list the assets for this version of the game. Their hashes come from a version mapping.
// Each manifest is cached on the device until its hash changes.
//
//     const auto loader = New<ManifestLoader>(clock, http, assets, playerFolder, "0.1");
//     co_await loader->LoadManifests(config);       // stored in assets->RemoteManifest; throws on failure
//     if (co_await loader->HasChanged()) co_await loader->LoadManifests(config);
//
// If the device has a stored mapping, LoadManifests uses it without waiting for the network. HasChanged then tells
// whether that mapping was out of date.
#include "screens/assets/AssetManager.h"
#include "screens/assets/manifest/VersionMapping.h"
#include "session/LoginServices.h"

namespace Brackwen::Client {

QZ_EXCEPTION(FetchAssetManifestException, Exception, "Fetch asset manifest ended with failure");

inline constexpr const char* STABLE_MANIFEST = "stableManifest";
inline constexpr const char* LIVEOPS_MANIFEST = "liveopsManifest"; // lists the assets of live events

class ManifestLoader final : public Object {
public:
    ManifestLoader(IClock& clock, Ref<Engine::IQzHttpClient> http, Ref<AssetManager> assets, std::string playerFolder,
                   std::string appVersion)
        : _clock(clock), _http(std::move(http)), _assets(std::move(assets)), _playerFolder(std::move(playerFolder)),
          _appVersion(std::move(appVersion)) {}

    Task<> LoadManifests(Ref<ClientConfig> config);
    const Task<bool>& HasChanged() const noexcept { return _hasChanged; } // null before LoadManifests; never fails

private:
    Task<std::string> Fetch(std::string address);
    Task<VersionManifests> FetchMapping(Ref<ClientConfig> config);
    Task<Ref<AssetManifest>> LoadManifest(std::string name, std::string hash, std::string urlBase);
    std::optional<VersionManifests> CachedMapping() const;
    Task<bool> RefreshMapping(Ref<ClientConfig> config, VersionManifests known);
    std::string PathOf(std::string_view file) const { return _playerFolder + "/" + std::string(file); }

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const Ref<AssetManager> _assets;
    const std::string _playerFolder, _appVersion;
    Task<bool> _hasChanged;
};

} // namespace Brackwen::Client
