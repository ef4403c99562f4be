#pragma once
// Downloads the manifest of an offline player's content patch. With a network connection, the patch is applied to the
// offline server first, and then to the client. Otherwise, the manifest is empty, and the player uses the content that
// ships with the game. DownloadManifest never throws.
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
    std::string GetOfflineUA() const; // returns the request body
    Task<std::string> Request() const;
    Task<> AddPatchToServer(Manifest manifest);

    const Services _services;
};

} // namespace Brackwen::Client
