#pragma once
// Signs the player in with a social network and, once the game has begun, fetches the player's friends from it.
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
        Ref<ISimulationProvider<MetaSimulation>> Player; // Sim() is null before the game begins
        Ref<UIActionRegistry> Actions;
        Ref<Engine::Preferences> Preferences;
        Ref<SecureStorage> Secrets;
    };
    explicit QzFacebookAuthProvider(Services services) : _services(std::move(services)) {}

    std::string Name() const override { return cName; }
    Task<QzProviderAuthData> Authenticate() override;
    void Logout() override;

private:
    bool IsTokenToBeRefreshed(const FacebookSDKManager::AccessToken& token) const;
    // Waits until the game has begun and can execute the command. Returns false if the provider is destroyed first.
    static Task<bool> IsPossible(WeakRef<QzFacebookAuthProvider> provider, Ref<ISimCommand> command);
    Task<> FetchFriends();
    Task<> RecordProfile();
    Task<std::optional<JsonObject>> Ask(std::string path); // empty if there is no answer

    const Services _services;
};

} // namespace Brackwen::Client
