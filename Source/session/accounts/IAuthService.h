#pragma once
// Signs the player in, and returns the identity that the game's server asks for.
//
//     const AuthenticationData player = co_await services->Resolve<IAuthService>()->AuthenticateAsync();
//
// To offer the player another account, use QzManualAuthService.h.
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class IAuthService {
public:
    virtual ~IAuthService() = default;

    // If no provider is named, uses the player's last one, or signs in as a guest.
    virtual Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) = 0;
    virtual std::string GetCurrentAuthProvider() const = 0; // empty before the player has ever signed in
    virtual void Logout() = 0;                              // forgets the accounts on this device
    virtual void DeleteCachedAuthData() = 0;                // for an account that was deleted on the server

    bool IsGuest() const; // also true if the player has never signed in
};

} // namespace Brackwen::Client
