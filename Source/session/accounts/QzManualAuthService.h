#pragma once
// What the player does about his account while he plays.
//
//     co_await accounts->Login("facebook", sim->Player()->QzID());   // "logged_in_successfully" says that it went well
//     if (accounts->AccountChanged()) …                              // he is somebody else now, and has to restart
//     accounts->MergeAuthToCloud(chosenPlayer);                      // of those that "qzauth_profile_conflict" named
//     accounts->Logout();                                            // asks him first
#include "game/MetaSimulation.h"
#include "session/accounts/QzAuthService.h"
#include "session/commands/CommandBatch.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class QzManualAuthService final : public Object {
public:
    struct Services {
        Ref<IAuthService> Auth;
        Ref<QzAuth> Accounts;
        Ref<MetaSessionProvider> Sessions;
        Ref<CommandBatch> Batch;
        Ref<ISimulationProvider<MetaSimulation>> Player;
        Ref<QzHexabondManager> AccountLinks;
        Ref<Engine::Preferences> Preferences;
        Ref<SecureStorage> Secrets;
        Ref<UIActionRegistry> Actions;
        AccountNotices Notices;
        std::function<void()> RestartApp;
    };
    explicit QzManualAuthService(Services services) : _services(std::move(services)) {}

    // The player is told of a failure, so neither of these raises one.
    Task<> Login(std::string providerName, int64_t playerId);
    Task<> MergeAuthToCloud(int64_t playerId);
    void Logout() const;
    bool AccountChanged() const noexcept { return _accountChanged; }

    void ShowFailure(const std::exception_ptr& failure) const; // of signing in; the log is the caller's

private:
    Task<> SignIn(std::string providerName, int64_t playerId); // tells him of a failure, too
    void GoOnAs(const AuthenticationData& account, int64_t playerId);

    const Services _services;
    bool _accountChanged = false;
};

} // namespace Brackwen::Client
