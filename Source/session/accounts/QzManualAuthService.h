#pragma once
// Lets players sign in, sign out and merge their accounts during the game.
//
//     co_await accounts->Login("facebook", sim->Player()->QzID());   // triggers "logged_in_successfully"
//     if (accounts->AccountChanged()) …                              // signed in as another player: restart the game
//     accounts->MergeAuthToCloud(chosenPlayer);                      // a player id from "qzauth_profile_conflict"
//     accounts->Logout();                                            // asks for confirmation first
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

    // Login and MergeAuthToCloud show failures to the player instead of throwing them.
    Task<> Login(std::string providerName, int64_t playerId);
    Task<> MergeAuthToCloud(int64_t playerId);
    void Logout() const;
    bool AccountChanged() const noexcept { return _accountChanged; }

    void ShowFailure(const std::exception_ptr& failure) const; // shows why signing in failed; doesn't log it

private:
    Task<> SignIn(std::string providerName, int64_t playerId); // shows failures to the player
    void ApplyAccount(const AuthenticationData& account, int64_t playerId);

    const Services _services;
    bool _accountChanged = false;
};

} // namespace Brackwen::Client
