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
    static constexpr const char* cLastAuthProvider = "LastAuthProvider"; // key of the preference with the provider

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

    // Throws InvalidOperationException if the player has signed in with another provider already, unless as a guest. If
    // the provider knows the person as another player, triggers "qzauth_profile_conflict", so that the player can
    // choose, and throws QzAuthExistingBindingException. If the provider used last refuses the sign-in, the next
    // attempt lets the player choose again how to play.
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
