#pragma once
// The manifest of the player's current content patch. The account server sends it at login:
//
//     {"manifest": {"hash": "v7", "configHashes": {"rooms": "a1b2"}}, "segments": {"rooms": ["whales"]}, "success": true}
//
// The game server sends it later, with everything except "success" in a "data" member. If "success" is false, the
// manifest is out of date. The last good one, cached on the device, is used instead.
#include "content/patches/Manifest.h"
#include "core/config/QzConfig.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

using DCC::Shared::Manifest;

// Throws KeyNotFoundException if the reply is incomplete.
Manifest ReadManifest(const JsonObject& reply, bool isSuccess);
// Reads the game server's reply.
Manifest ReadServerManifest(const std::string& reply);

// Provides the account server's responses about content patches.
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
    Task<Manifest> FetchFromServer();

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    const Ref<Config::QzConfig> _config;
    const Ref<MetaSessionProvider> _sessions;
    const Ref<IAccountPatches> _account;
};

class ManifestDeviceCache {
public:
    explicit ManifestDeviceCache(const std::string& playerFolder) : _path(playerFolder + "/LastDccManifest.json") {}

    std::optional<Manifest> Load() const; // throws if the file is corrupt
    bool Save(const Manifest& manifest) const;

private:
    const std::string _path;
};

} // namespace Brackwen::Client
