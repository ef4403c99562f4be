#pragma once
// Interfaces through which the login uses other parts of the client. All of them are optional services in the
// container: the login skips those that are missing.
#include "content/Names.h"
#include "core/localization/QzLocale.h"
#include "game/MetaSimulation.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

// The versions and URLs of the files that this version of the game loads. The login adds the object to the container as
// soon as they are known.
struct ClientConfig final : Object {
    std::string AssetManifestPath;
    std::string AssetUrlBase;
    std::string ProtoDataVersion; // the content's version
    Dictionary<QzLocale, std::string> LocVersions;
    bool SupportedClient = true;
};

class IContentPatches {
public:
    virtual ~IContentPatches() = default;
    virtual Task<> InitializeAsync() = 0; // applies the player's content patch
    virtual std::string HashInUse() const = 0;
    virtual std::string Segments() const = 0;
    virtual void SetupDCCAfterLoginSuccess() = 0; // called whenever the player enters the lobby
};

class IAssetDownloads {
public:
    virtual ~IAssetDownloads() = default;
    virtual Task<> LoadInitialAssets() = 0;
    virtual Task<> LoadSessionAssets(Ref<MetaSimulation> sim) = 0;
    virtual void StartBackgroundDownload() = 0;
};

class IIAPManager {
public:
    virtual ~IIAPManager() = default;
    virtual void InitializeQzPurchase() = 0; // requests the last known content's products from the platform's store
    virtual bool ProductsRequestComplete() const = 0;
};

// The player's progress in the season pass, fetched from the server.
class ISeasonPassProgress {
public:
    virtual ~ISeasonPassProgress() = default;
    virtual Task<> FetchZidorUserProgressData() = 0;
};

// The device's notifications. The login initializes them after the session has started.
class ISessionNotifications {
public:
    virtual ~ISessionNotifications() = default;
    virtual void Initialize(const Ref<IMetaServerSession>& session) = 0;
    virtual void CheckForDeeplinkAndCancelLocalNotification() = 0;
};

} // namespace Brackwen::Client
