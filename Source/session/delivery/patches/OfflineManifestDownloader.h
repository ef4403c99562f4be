#pragma once
// The content patch of an offline player. If there is a network anyway, the player gets a patch like everybody else,
// and the offline server gets it first. Otherwise the player has the content that came with the game. DownloadManifest
// never throws.
//
//     const Manifest manifest = co_await manifests->DownloadManifest();          // may be empty
#include "screens/assets/StreamingAssets.h"
#include "session/delivery/configuration/IDCCDownloader.h"
#include "session/delivery/patches/Manifests.h"
#include "session/offline/OfflineMetaServerSession.h"

namespace Brackwen::Client {

class OfflineManifestDownloader final : public Object {
public:
    struct Services {
        Ref<Engine::IQzHttpClient> Http;
        Ref<Config::QzConfig> Config; // "api.protocol", "api.domain", "cirra.dab_in_app_id", "multiplayer.offline_QzID"
        StreamingAssets Files;        // may contain the player's attributes (cUserAttributes)
        Ref<MetaSessionProvider> Sessions;
        Ref<IDCCDownloader> Configs;
    };
    explicit OfflineManifestDownloader(Services services) : _services(std::move(services)) {}

    static constexpr std::string_view cUserAttributes = "Cirra/Offline/UserAttributes.json";

    Task<Manifest> DownloadManifest();

private:
    std::string GetOfflineUA() const; // returns the body of the request
    Task<std::string> Request() const;
    Task<> GiveToServer(Manifest manifest);

    const Services _services;
};

} // namespace Brackwen::Client
