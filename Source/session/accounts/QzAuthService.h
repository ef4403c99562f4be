#pragma once
// Signs the player in, with one provider at a time. The player is a guest until choosing another provider, which is
// then kept.
//
//     services->AddInstance<IAuthService>(New<QzAuthService>(QzAuthService::Services{…}));
#include "screens/ui/actions/UIActionRegistry.h"
#include "session/accounts/AccountNotices.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/PhoneSdks.h"
#include "session/accounts/QzAuth.h"

namespace Brackwen::Client {

class QzAuthService final : public Object, public IAuthService {
public:
    static constexpr const char* cLastAuthProvider = "LastAuthProvider"; // the preference that names the player's

    struct Services {
        Ref<QzAuth> Accounts;
        Ref<FacebookSDKManager> SocialNetwork;
        Ref<QzHexabondManager> AccountLinks;
        Ref<Engine::Preferences> Preferences;
        Ref<SecureStorage> Secrets;
        Ref<UIActionRegistry> Actions;
        AccountNotices Notices;
    };
    explicit QzAuthService(Services services) : _services(std::move(services)) {}

    // Throws InvalidOperationException if the player has signed in with another provider already, other than as a
    // guest. If the provider knows the person as another player, "qzauth_profile_conflict" lets the player choose, but
    // this throws anyway. If the player's last provider rejects the player, the next attempt asks how to play.
    Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) override;
    std::string GetCurrentAuthProvider() const override;
    void Logout() override;
    void DeleteCachedAuthData() override;

private:
    void TellOfConflict(const JsonArray& accounts) const;
    void AskAnew(const std::string& rejected) const;

    const Services _services;
};

} // namespace Brackwen::Client
