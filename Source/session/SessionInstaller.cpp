#include "session/SessionInstaller.h"

#include "screens/IGameRestart.h"
#include "session/PlayerFolder.h"
#include "session/Scoreboards.h"
#include "session/SocialPlayerManager.h"
#include "session/accounts/QzFacebookAuthProvider.h"
#include "session/accounts/QzManualAuthService.h"
#include "session/chat/ChatFlow.h"
#include "session/chat/ChatManager.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/mail/PollingMailSystem.h"

namespace Brackwen::Client {

using DeferredClient::CommandDispatcher;
using Engine::IQzHttpClient;
using Engine::Preferences;
using PlayerProvider = ISimulationProvider<MetaSimulation>;

static Ref<QzAuth> MakeAccounts(Container& c) {
    const auto config = c.Resolve<Config::QzConfig>();
    const auto server =
        New<AccountServer>(c.Resolve<IClock>(), c.Resolve<IQzHttpClient>(), config->GetValue<std::string>("qzauth.url"),
                           config->GetValue<std::string>("client"));
    const auto accounts = New<QzAuth>(server, c.Resolve<SecureStorage>());
    accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(QzFacebookAuthProvider::Services{
        .SocialNetwork = c.Resolve<FacebookSDKManager>(),
        .Permissions = config->GetValueAsList<std::string>("qzauth.providers.facebook.permissions")
                           .value_or(std::vector<std::string>()),
        .Commands = c.Resolve<CommandDispatcher>(),
        .Player = c.Resolve<PlayerProvider>(),
        .Actions = c.Resolve<UIActionRegistry>(),
        .Preferences = c.Resolve<Preferences>(),
        .Secrets = c.Resolve<SecureStorage>()}));
    return accounts;
}

static Ref<IAuthService> MakeAuthService(Container& c) {
    return New<QzAuthService>(QzAuthService::Services{.Accounts = c.Resolve<QzAuth>(),
                                                      .SocialNetwork = c.Resolve<FacebookSDKManager>(),
                                                      .AccountLinks = c.Resolve<QzHexabondManager>(),
                                                      .Preferences = c.Resolve<Preferences>(),
                                                      .Secrets = c.Resolve<SecureStorage>(),
                                                      .Actions = c.Resolve<UIActionRegistry>(),
                                                      .Notices = AccountNotices(RefTo(&c))});
}

static Ref<QzManualAuthService> MakeManualAuthService(Container& c) {
    return New<QzManualAuthService>(
        QzManualAuthService::Services{.Auth = c.Resolve<IAuthService>(),
                                      .Accounts = c.Resolve<QzAuth>(),
                                      .Sessions = c.Resolve<MetaSessionProvider>(),
                                      .Batch = c.Resolve<CommandBatch>(),
                                      .Player = c.Resolve<PlayerProvider>(),
                                      .AccountLinks = c.Resolve<QzHexabondManager>(),
                                      .Preferences = c.Resolve<Preferences>(),
                                      .Secrets = c.Resolve<SecureStorage>(),
                                      .Actions = c.Resolve<UIActionRegistry>(),
                                      .Notices = AccountNotices(RefTo(&c)),
                                      .RestartApp = [services = WeakRef<Container>(RefTo(&c))] {
                                          services.Lock()->Resolve<IGameRestart>()->RestartApp();
                                      }});
}

static Ref<ChatManager> MakeChat(Container& c) {
    return New<ChatManager>(ChatManager::Services{.Clock = c.Resolve<IClock>(),
                                                  .Time = c.Resolve<ITimeProvider>(),
                                                  .Http = c.Resolve<IQzHttpClient>(),
                                                  .Sessions = c.Resolve<MetaSessionProvider>(),
                                                  .Player = c.Resolve<PlayerProvider>(),
                                                  .Content = c.Resolve<IProtoResolver>(),
                                                  .Actions = c.Resolve<UIActionRegistry>(),
                                                  .Preferences = c.Resolve<Preferences>(),
                                                  .Telemetry = c.TryResolve<IClientTelemetry>()});
}

static Ref<PollingMailSystem> MakeMail(Container& c) {
    return New<PollingMailSystem>(PollingMailSystem::Services{
        .Clock = c.Resolve<IClock>(),
        .Player = c.Resolve<PlayerProvider>(),
        .SharedValues = c.Resolve<SharedValueFetcher>(),
        .Commands = c.Resolve<CommandDispatcher>(),
        .Report = [services = WeakRef<Container>(RefTo(&c))](const std::exception_ptr& failure) {
            services.Lock()->Resolve<ExceptionManager>()->HandleException(failure, ExceptionPresentation::Normal);
        }});
}

void InstallSessionServices(Container& services, const SessionHost& host) {
    services.AddInstance(New<PlayerFolder>(host.PlayerFolder));
    services.AddInstance(New<SecureStorage>(host.PlayerFolder, host.Clock, host.MainThread));
    services.AddInstance(New<FacebookSDKManager>());
    services.AddInstance(New<QzHexabondManager>());
    services.AddInstance(New<FirebaseSDKManager>());
    services.AddSingle<QzAuth>(MakeAccounts);
    services.AddSingle<IAccountPatches>([](Container& c) -> Ref<IAccountPatches> { return c.Resolve<QzAuth>(); });
    services.AddSingle<IAuthService>(MakeAuthService);
    services.AddSingle<QzManualAuthService>(MakeManualAuthService);
    services.AddSingle<ChatManager>(MakeChat);
    services.AddSingle<PollingMailSystem>(MakeMail);
    services.AddSingle<IMailClient>([](Container& c) -> Ref<IMailClient> { return c.Resolve<PollingMailSystem>(); });
    services.AddSingle<ScoreboardsClient>([](Container& c) {
        return New<ScoreboardsClient>(c.Resolve<IClock>(), c.Resolve<IProtoResolver>(),
                                      c.Resolve<MetaSessionProvider>());
    });
    services.AddSingle<SocialPlayerManager>([](Container& c) {
        return New<SocialPlayerManager>(c.Resolve<IClock>(), c.Resolve<IProtoResolver>(),
                                        c.Resolve<MetaSessionProvider>(), c.Resolve<PlayerProvider>());
    });
}

void RegisterSessionSystems(Container& services, DeferredClient::ClientSystemManager& systems) {
    systems.Register(services.Resolve<PollingMailSystem>());
    systems.Register(New<ChatFlow>(RefTo(&services)));
}

} // namespace Brackwen::Client
