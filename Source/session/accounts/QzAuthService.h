#pragma once
// Signs the player in with one provider at a time. The player is a guest until another provider is chosen, and that
// choice is kept.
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
    static constexpr const char* cLastAuthProvider = "LastAuthProvider"; // preference key of the last provider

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

    // Throws InvalidOperationException if the player has already signed in with another provider, except as a guest. If
    // the identity belongs to another account, triggers "qzauth_profile_conflict" to let the player choose one of them,
    // and throws QzAuthExistingBindingException. If the last provider rejects the player, the next attempt lets the
    // player choose again how to sign in.
    Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) override;
    std::string GetCurrentAuthProvider() const override;
    void Logout() override;
    void DeleteCachedAuthData() override;

private:
    void ShowAccountConflict(const JsonArray& accounts) const;
    void ResetLoginChoice(const std::string& rejected) const;

    const Services _services;
};

} // namespace Brackwen::Client
