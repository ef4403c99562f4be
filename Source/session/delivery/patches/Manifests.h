#pragma once
// The manifest of the content patch that the player should have. The account service sends it at login, and the game's
// server later, both in the same form:
//
//     {"manifest": {"hash": "v7", "configHashes": {"rooms": "a1b2"}}, "segments": {"rooms": ["whales"]}, "success": true}
//
// If "success" is false, the manifest isn't up to date. Then the last good one is used, which is kept on the device.
#include "content/patches/Manifest.h"
#include "core/config/QzConfig.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

using DCC::Shared::Manifest;

// Throws KeyNotFoundException if the reply isn't complete.
Manifest ReadManifest(const JsonObject& reply, bool isSuccess);
// The same for a reply that has everything but "success" inside "data".
Manifest ReadServerManifest(const std::string& reply);

// The account service's answers about patches.
class IAccountPatches {
public:
    virtual ~IAccountPatches() = default;
    virtual JsonObject PatchesAtLogin() const = 0;
};

class OnlineManifestDownloader final : public Object {
public:
    OnlineManifestDownloader(IClock& clock, Ref<Engine::IQzHttpClient> http, Ref<Config::QzConfig> config,
                             Ref<MetaSessionProvider> sessions, Ref<IAccountPatches> account = {})
        : _clock(clock), _http(std::move(http)), _config(std::move(config)), _sessions(std::move(sessions)),
          _account(std::move(account)) {}

    Task<Manifest> DownloadManifest(bool isLogin);

private:
    Task<Manifest> AskServer();

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const Ref<Config::QzConfig> _config;
    const Ref<MetaSessionProvider> _sessions;
    const Ref<IAccountPatches> _account;
};

class ManifestDeviceCache {
public:
    explicit ManifestDeviceCache(const std::string& playerFolder) : _path(playerFolder + "/LastDccManifest.json") {}

    std::optional<Manifest> Load() const; // throws for a broken file
    bool Save(const Manifest& manifest) const;

private:
    const std::string _path;
};

} // namespace Brackwen::Client
