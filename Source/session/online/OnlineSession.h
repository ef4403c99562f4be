#pragma once
// Signs a player in to the game's server.
//
//     const Ref<IMetaServerSession> session = co_await CreateOnlineSession(login);
//     PublishGlobal(presentation, MetaSessionCreated{session});
#include "core/config/QzConfig.h"
#include "core/numbers/FixedPointNumber.h"
#include "engine/device/Preferences.h"
#include "session/SessionExceptions.h"
#include "session/online/RESTfulMetaServerSession.h"

namespace Brackwen::Client {

QZ_EXCEPTION(CreateSessionException, Exception, "The session can't be created.");

// Returns the id of this installation. It is stored in the preferences, and consists of a random number and the time
// when the game first ran, such as "1b2c…@1614816000000".
std::string InstallId(Engine::Preferences& preferences);

struct OnlineLogin {
    IClock& Clock; // the clock of the client's simulation; must outlive the session
    Ref<Engine::IQzHttpClient> Http;
    Ref<Config::QzConfig> Config; // "appUrl", "client", and the app's id, version, platform and environment
    AuthenticationData AuthData;
    Engine::Device Device;
    Ref<Engine::Preferences> Preferences;
    std::function<void()> DeleteCachedAuthData;     // called if the account no longer exists
    std::function<void(std::string)> ReportProblem; // called with problems that aren't shown to the player
    std::function<void(const char* step, TimeSpan sinceStart)> ReportStep = {}; // called after each step

    Ref<IProtoResolver> Content;
    Ref<LazyPersistencyStore> Store;
    Ref<DirectEventDispatcher> Presentation;
    Ref<ISimulationProvider<MetaSimulation>> Player = {}; // the player described in failure reports
    std::string DynamicHash = {};                         // the hash of the content patch in use
    std::string SegmentedInfo = {};
    std::string AttributionId = {}, PlatformAdId = {}; // the device's advertising ids
    FixedPointNumber TimeScale = FixedPointNumber::One;
};

// Throws BannedUserException if the player is banned, and CreateSessionException if the login fails for another reason.
Task<Ref<IMetaServerSession>> CreateOnlineSession(OnlineLogin login);

} // namespace Brackwen::Client
