#pragma once
// Buys awards, and ensures that the player doesn't pay twice if the service's response is lost or arrives after the
// store was closed. In these cases, the player's wallet is checked, either immediately or at the next attempt, to find
// out whether the purchase succeeded. All stores that the player opens share one Purchases object.
//
//     const UniResponse<AwardOwned> owned = co_await host.purchases->Buy(user, award, account);
//     if (owned.responseCode() != 0) host.purchases->Settle(*award);      // the player sees the result
#include "loyalty/store/UserContext.h"

namespace Orvenna {

class Purchases : public Object {
public:
    // Purchases without a response are stored separately for each `player`, because several players may share a device.
    explicit Purchases(Ref<Preferences> preferences, int64_t player = 0)
        : _preferences(std::move(preferences)), _player(player) {}

    // Buys the award after the previous purchase has ended. The response code is 0 if it is unknown whether the
    // purchase succeeded.
    Task<UniResponse<AwardOwned>> Buy(const Ref<AwardsUserContext>& user, const Ref<Award>& award,
                                      const Ref<AwardsAccountInfo>& account);
    // Call Settle() once the player knows the result of a purchase. Until then, buying the award again returns the
    // award that was already bought.
    void Settle(const Award& award);
    void Settle(const WalletResponse& wallet); // settles the purchases that the player sees in the wallet

private:
    Task<UniResponse<AwardOwned>> BuyAfter(Task<> last, Ref<AwardsUserContext> user, Ref<Award> award,
                                           Ref<AwardsAccountInfo> account);

    std::string KeyOf(const Award& award) const;

    const Ref<Preferences> _preferences;
    const int64_t _player;
    Task<> _last;
};

} // namespace Orvenna
