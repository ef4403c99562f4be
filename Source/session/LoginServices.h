#pragma once
// The interfaces through which the login uses other parts of the client. Each is a service of the container; if one is
// missing, the login continues without it.
#include "content/Names.h"
#include "core/localization/QzLocale.h"
#include "game/MetaSimulation.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

// What this version of the game has to load. The login adds it to the container as soon as it is known.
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
    virtual Task<> InitializeAsync() = 0; // applies the patch for this player
    virtual std::string HashInUse() const = 0;
    virtual std::string Segments() const = 0;
    virtual void SetupDCCAfterLoginSuccess() = 0; // called whenever the player comes to the lobby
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
    virtual void InitializeQzPurchase() = 0; // asks the platform's store for the products of the last known content
    virtual bool ProductsRequestComplete() const = 0;
};

// The player's season pass, as the server knows it.
class ISeasonPassProgress {
public:
    virtual ~ISeasonPassProgress() = default;
    virtual Task<> FetchZidorUserProgressData() = 0;
};

// The phone's notifications. The login initializes them after the session has begun.
class ISessionNotifications {
public:
    virtual ~ISessionNotifications() = default;
    virtual void Initialize(const Ref<IMetaServerSession>& session) = 0;
    virtual void CheckForDeeplinkAndCancelLocalNotification() = 0;
};

} // namespace Brackwen::Client
