// The login steps that create the player's session and start the game.
#include "client/boot/Main.h"
#include "client/login/Login.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/player/Player.h"
#include "game/stats/StatTracker.h"
#include "game/store/IAPPersistence.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/accounts/AccountServer.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"
#include "session/accounts/SecureStorage.h"
#include "session/delivery/patches/DCCLogger.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/diagnostics/FailureText.h"
#include "session/diagnostics/LoginTelemetry.h"
#include "session/online/OnlineSession.h"

namespace Brackwen::Client {

Task<> Login::PopulateCommandHandlers() {
    _game->Game.Shared.UseCommandsOf(*Services()->Resolve<IProtoResolver>());
    return CompletedTask();
}

Task<> Login::StartOfflineServer() {
    const Ref<Container> services = Services();
    const MetaGame& game = _game->Game;
    const bool hasListeners = static_cast<bool>(game.Debug->RemoteSimStateRecordsGenerated);
    const auto session = _game->OfflineSession = New<OfflineMetaServerSession>(
        OfflineMetaServerSession::Services{.Clock = _game->Clock,
                                           .DataFolder = _game->Folder,
                                           .Files = _game->Files,
                                           .Content = game.Content,
                                           .Store = game.Shared.Store,
                                           .Debug = game.Debug,
                                           .Config = services->Resolve<Config::QzConfig>(),
                                           .Preferences = services->Resolve<Engine::Preferences>(),
                                           .EnvConfig = {{"enable_debug_session", _game->IsForTesters},
                                                         {"collect_state", hasListeners ? "data" : "none"}}});
    co_await session->InitializeServerAsync();
    DCCLogger::LogFinish("Created Offline Server Block");
    PublishGlobal(game.Presentation, MetaSessionInstantiated{session});
}

Task<> Login::CreateSession() {
    const Ref<Container> services = Services();
    const auto patches = Find<IContentPatches>();
    const std::string patch = patches ? patches->HashInUse() : "", segments = patches ? patches->Segments() : "";
    if (!_isOnline) {
        co_await _game->OfflineSession->InitializeRemoteSimAsync(TimeSpan(), patch, segments);
        co_return;
    }
    const MetaGame& game = _game->Game;
    const auto attribution = services->Resolve<AdjustSDKManager>();
    const auto session = co_await CreateOnlineSession(
        {.Clock = _game->Clock,
         .Http = services->Resolve<Engine::IQzHttpClient>(),
         .Config = services->Resolve<Config::QzConfig>(),
         .AuthData = _account,
         .Device = Engine::Device::ThisOne(),
         .Preferences = services->Resolve<Engine::Preferences>(),
         .DeleteCachedAuthData = [accounts = services->Resolve<IAuthService>()] { accounts->DeleteCachedAuthData(); },
         .ReportProblem =
             [trail = services->Resolve<CrashlyticsDebugger>(),
              exceptions = services->Resolve<ExceptionManager>()](const std::string& problem) {
                 trail->Raise(LoginDiagnosticsEventSource::ON_WARNING, "create_session", problem);
                 exceptions->HandleException(std::make_exception_ptr(CreateSessionException(problem)),
                                             ExceptionPresentation::Minor);
             },
         .ReportStep = [services](const char* step,
                                  TimeSpan sinceStart) { ReportSessionStep(*services, step, sinceStart); },
         .Content = game.Content,
         .Store = game.Shared.Store,
         .Presentation = game.Presentation,
         .Player = services->Resolve<ISimulationProvider<MetaSimulation>>(),
         .DynamicHash = patch,
         .SegmentedInfo = segments,
         .AttributionId = attribution->GetAdid(),
         .PlatformAdId = attribution->GetGoogleAdId()});
    services->Resolve<QzHexabondManager>()->TrackSessionStart();
    PublishGlobal(game.Presentation, MetaSessionCreated{session});
}

// Announces the offline session, because only the MetaSessionProvider knows about it so far. CreateSession has already
// announced an online session.
Task<> Login::AnnounceSession() {
    if (!_isOnline) PublishGlobal(_game->Game.Presentation, MetaSessionCreated{_game->OfflineSession});
    return CompletedTask();
}

// Returns the player's id in the social network, or an empty string if the player didn't sign in with one.
static std::string SocialIdOfPlayer(Container& services) {
    if (services.Resolve<IAuthService>()->GetCurrentAuthProvider() != "facebook") return {};
    const std::string credentials =
        services.Resolve<SecureStorage>()->GetText(EnginePrefsDrivenConfig::cAccountLoginCredentials_PrefKey);
    return credentials.empty() ? "" : QzProviderAuthData::FromJson(JsonValue::Parse(credentials)).uuid;
}

Task<> Login::LoadAndHostPlayer() {
    const auto player = Services()->Resolve<ISimulationProvider<MetaSimulation>>();
    // A failed login attempt may have left a hosted simulation.
    if (player->Sim()) _game->Game.Simulations->RemoveHostedSimulation(player->Sim());
    try {
        const auto sim = _game->Game.HostPlayer(*Session());
        QzLogger::LogDebug("LoadMetaSimActionBlock", "Login with current transaction_id:{0}",
                           sim->IAPPersistence()->GetLastTransactionID());
        Services()->Resolve<QzHexabondManager>()->LoginWithSocial(std::to_string(sim->Player()->QzID()),
                                                                  SocialIdOfPlayer(*Services()));
    } catch (...) {
        const std::string message = FailureText::Of(std::current_exception()).trace;
        QzLogger::LogError("LoadMetaSimActionBlock", "{0}", message);
        Services()->Resolve<CrashlyticsDebugger>()->Raise(LoginDiagnosticsEventSource::ON_EXCEPTION, "load_simulation",
                                                          message);
        throw;
    }
    return CompletedTask();
}

// Reports the new session to the statistics, and whether the player's number of sessions has just crossed a threshold
// within the time limit.
Task<> Login::ReportSession() {
    static constexpr const char* cSessions = "ltv_sessions";
    const auto sim = Services()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    if (const StatTracker::StatItem* stat = sim->Stats()->Stats().Find(cSessions); stat && stat->Proto) {
        const auto proto = stat->Proto.Proto();
        const bool isTriggered = proto->ThresholdCrossed(stat->Value - 1, stat->Value) &&
                                 !proto->TriggerTimeSpanExceeded(sim->TimeSinceInstall());
        Publish(sim->Stats(), StatReportedEvent{{cSessions, 1}, isTriggered});
    }
    return CompletedTask();
}

Task<> Login::InitializeAudio() {
    Services()->Resolve<Main>()->InitializeAudio();
    return CompletedTask();
}

Task<> Login::LoadSessionAssets() {
    const auto downloads = Find<IAssetDownloads>();
    return downloads ? downloads->LoadSessionAssets(Services()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim())
                     : CompletedTask();
}

Task<> Login::InitializeSessionSystems() {
    if (const auto notifications = Find<ISessionNotifications>()) notifications->Initialize(Session());
    return CompletedTask();
}

} // namespace Brackwen::Client
