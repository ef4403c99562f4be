#pragma once
// Signs the player in, and returns the credentials for the game server.
//
//     const AuthenticationData player = co_await services->Resolve<IAuthService>()->AuthenticateAsync();
//
// To let the player switch to another account, use QzManualAuthService.h.
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

class IAuthService {
public:
    virtual ~IAuthService() = default;

    // If `provider` is empty, uses the player's last provider, or signs in as a guest if there is none.
    virtual Task<AuthenticationData> AuthenticateAsync(std::string provider = {}) = 0;
    virtual std::string GetCurrentAuthProvider() const = 0; // empty if the player has never signed in
    virtual void Logout() = 0;                              // removes all accounts from this device
    virtual void DeleteCachedAuthData() = 0;                // call after the account was deleted on the server

    bool IsGuest() const; // also true if the player has never signed in
};

} // namespace Brackwen::Client
