#pragma once
// Who the player is, as the game's server wants to know it.
//
//     const AuthenticationData player = co_await services->Resolve<IAuthService>()->AuthenticateAsync();
//
// QzManualAuthService.h is for those who offer the player another account.
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class IAuthService {
public:
    virtual ~IAuthService() = default;

    // With the provider that he used last, or as a guest, if none is named.
    virtual Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) = 0;
    virtual std::string GetCurrentAuthProvider() const = 0; // empty before he has ever signed in
    virtual void Logout() = 0;                              // he begins anew next time
    virtual void DeleteCachedAuthData() = 0;                // the account is gone

    bool IsGuest() const; // also who has never signed in
};

} // namespace Brackwen::Client
