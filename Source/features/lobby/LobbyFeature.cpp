#include "features/lobby/LobbyServices.h"
#include "game/player/Player.h"
#include "screens/Feature.h"
#include "session/accounts/QzFacebookAuthProvider.h"
#include "session/accounts/QzManualAuthService.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {

namespace {

// Resolves each service when it is needed, because services are added and removed together with the player.
class ServiceUser : public Object {
public:
    explicit ServiceUser(Container& services) : _services(RefTo(&services)) {}

protected:
    template<class T> Ref<T> Get() const { return _services.Lock()->Resolve<T>(); }
    Ref<MetaSimulation> Player() const { return Get<ISimulationProvider<MetaSimulation>>()->Sim(); }

private:
    const WeakRef<Container> _services;
};

class LobbyNews final : public ServiceUser, public ILobbyNews {
public:
    using ServiceUser::ServiceUser;
    bool ClubHasNews() const override {
        const Ref<MetaSimulation> player = Player();
        return Get<ChatManager>()->HasUnreadMessages() || (player && player->Guild()->PlayerHasGuildActionItems());
    }
    std::optional<int32_t> UnreadMails() const override {
        const Ref<MetaSimulation> player = Player();
        return player ? std::optional(player->UnreadMailCount) : std::nullopt;
    }
};

class SocialLogin final : public ServiceUser, public ISocialLogin {
public:
    using ServiceUser::ServiceUser;
    Task<> Login() override {
        return Get<QzManualAuthService>()->Login(QzFacebookAuthProvider::cName, Player()->Player()->QzID());
    }
    void Logout() override { Get<QzManualAuthService>()->Logout(); }
    bool IsLoggedIn() const override { return Get<FacebookSDKManager>()->IsLoggedIn(); }
    bool HasChangedAccount() const override { return Get<QzManualAuthService>()->AccountChanged(); }
};

} // namespace

// Adds the services that connect the lobby's screens with the player's session: the news and the social login.
Feature LobbyFeature() {
    return {.Install = [](Container& services) {
        services.AddInstance<ILobbyNews>(New<LobbyNews>(services));
        services.AddInstance<ISocialLogin>(New<SocialLogin>(services));
    }};
}

} // namespace Brackwen::Client
