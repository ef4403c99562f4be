#pragma once
// Signs the player in with a social network, and fetches the player's friends from it once the game has started.
//
//     accounts->RegisterAuthProvider(New<QzFacebookAuthProvider>(QzFacebookAuthProvider::Services{…}));
//     const QzLocalAuthData player = co_await accounts->Authenticate(QzFacebookAuthProvider::cName);
#include "game/MetaSimulation.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "session/accounts/PhoneSdks.h"
#include "session/accounts/QzAuth.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class QzFacebookAuthProvider final : public Object, public IQzAuthProvider {
public:
    static constexpr const char* cName = "facebook";

    struct Services {
        Ref<FacebookSDKManager> SocialNetwork;
        std::vector<std::string> Permissions;
        Ref<DeferredClient::CommandDispatcher> Commands;
        Ref<ISimulationProvider<MetaSimulation>> Player; // Sim() is null before the game starts
        Ref<UIActionRegistry> Actions;
        Ref<Engine::Preferences> Preferences;
        Ref<SecureStorage> Secrets;
    };
    explicit QzFacebookAuthProvider(Services services) : _services(std::move(services)) {}

    std::string Name() const override { return cName; }
    Task<QzProviderAuthData> Authenticate() override;
    void Logout() override;

private:
    // Returns whether the server should refresh the token.
    bool UpdateTokenExpiry(const FacebookSDKManager::AccessToken& token) const;
    // Waits until the game has started and can execute the command. Returns false if the provider is destroyed first.
    static Task<bool> WaitUntilPossible(WeakRef<QzFacebookAuthProvider> provider, Ref<ISimCommand> command);
    Task<> FetchFriends();
    Task<> RecordProfile();
    Task<std::optional<JsonObject>> FetchObject(std::string path); // nullopt if the request fails

    const Services _services;
};

} // namespace Brackwen::Client
