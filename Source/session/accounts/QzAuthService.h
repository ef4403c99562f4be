#pragma once
// Signs the player in, one provider at a time: he is a guest until he chooses another one, and keeps that.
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
    static constexpr const char* cLastAuthProvider = "LastAuthProvider"; // the preference that has his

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

    // InvalidOperationException for a second provider beside the one that isn't the guest's. If the provider knows him
    // as another player, "qzauth_profile_conflict" lets him choose; it is a failure all the same. If his last provider
    // rejects him, he is asked how he wants to play when the game tries again.
    Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) override;
    std::string GetCurrentAuthProvider() const override;
    void Logout() override;
    void DeleteCachedAuthData() override { _services.Accounts->DeleteCachedAuthData(); }

private:
    void TellOfConflict(const JsonArray& accounts) const;
    void AskAnew(const std::string& rejected) const;

    const Services _services;
};

} // namespace Brackwen::Client
