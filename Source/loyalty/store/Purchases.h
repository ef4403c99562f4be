#pragma once
// Buys awards, and never pays twice if the service's answer gets lost, or arrives after the player has closed the
// store. The player's wallet then tells whether the award was bought, immediately or at the next attempt. All stores
// that the player opens share this object.
//
//     const UniResponse<AwardOwned> owned = co_await host.purchases->Buy(user, award, account);
//     if (owned.responseCode() != 0) host.purchases->Settle(*award);      // the player hears how it went
#include "loyalty/store/UserContext.h"

namespace Orvenna {

class Purchases : public Object {
public:
    // Several players may share a device: the purchases without an answer are stored for each `player`.
    explicit Purchases(Ref<Preferences> preferences, int64_t player = 0)
        : _preferences(std::move(preferences)), _player(player) {}

    // Waits until the previous purchase has ended. The response code is 0 if it isn't known whether the player has the
    // award.
    Task<UniResponse<AwardOwned>> Buy(const Ref<AwardsUserContext>& user, const Ref<Award>& award,
                                      const Ref<AwardsAccountInfo>& account);
    // Call these once the player knows the result. Until then, buying the award again returns what was already bought.
    void Settle(const Award& award);
    void Settle(const WalletResponse& wallet); // call it once the player sees the wallet

private:
    Task<UniResponse<AwardOwned>> BuyAfter(Task<> last, Ref<AwardsUserContext> user, Ref<Award> award,
                                           Ref<AwardsAccountInfo> account);

    std::string KeyOf(const Award& award) const;

    const Ref<Preferences> _preferences;
    const int64_t _player;
    Task<> _last;
};

} // namespace Orvenna
