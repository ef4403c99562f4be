#pragma once
// The player as known to the loyalty service: the token, the balance, and the requests that can be made.
//
//     Ref<AwardsUserContext> user = New<AwardsUserContext>(network);
//     co_await user->Init(token, true, true, nullptr);        // without a token the device registers and asks for one
#include "loyalty/network/AuthService.h"
#include "loyalty/network/AwardsService.h"

namespace Orvenna {

class AwardsUserContext : public IAuthProvider {
public:
    explicit AwardsUserContext(Ref<NetworkController> network);

    const Ref<NetworkController> Network;
    AuthService Auth;
    std::optional<AwardsService> Awards; // set by Init
    std::optional<double> Loyalty;       // empty until it is known

    // Returns false if the service doesn't accept this device. The store opens anyway, and shows the service's
    // errors.
    Task<bool> Init(std::string accessToken, bool attemptAuth, bool shouldRetry,
                    AwardsService::LoyaltyFunc loyaltyFunc);
    Task<bool> ReAuthenticate() override;

private:
    Task<bool> RegisterDevice() const;
};

} // namespace Orvenna
