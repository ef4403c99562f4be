#pragma once
// The player as the loyalty service knows him: his token, his balance, and the services that he may ask.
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
    std::optional<AwardsService> Awards; // there since Init
    std::optional<double> Loyalty;       // unknown until the service has told it

    // False if the service doesn't want this device. The store opens all the same, and says what it hears.
    Task<bool> Init(std::string accessToken, bool attemptAuth, bool shouldRetry,
                    AwardsService::LoyaltyFunc loyaltyFunc);
    Task<bool> ReAuthenticate() override;

private:
    Task<bool> RegisterDevice() const;
};

} // namespace Orvenna
