#pragma once
// The player's connection to the loyalty service: the access token, the balance, and the available requests.
//
//     Ref<AwardsUserContext> user = New<AwardsUserContext>(network);
//     co_await user->Init(token, true, true, nullptr);        // if the token is empty, requests a new one
#include "loyalty/network/AuthService.h"
#include "loyalty/network/AwardsService.h"

namespace Orvenna {

class AwardsUserContext : public IAuthProvider {
public:
    explicit AwardsUserContext(Ref<NetworkController> network);

    const Ref<NetworkController> Network;
    AuthService Auth;
    std::optional<AwardsService> Awards; // set by Init
    std::optional<double> Loyalty;       // balance; empty until it is known

    // Returns false if the service rejects this device. The store can still be opened, and shows the service's errors.
    Task<bool> Init(std::string accessToken, bool attemptAuth, bool shouldRetry,
                    AwardsService::LoyaltyFunc loyaltyFunc);
    Task<bool> ReAuthenticate() override;

private:
    Task<bool> RegisterDevice() const;
};

} // namespace Orvenna
