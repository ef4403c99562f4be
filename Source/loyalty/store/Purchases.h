#pragma once
// Buys each award once, though the service's answer may get lost, or come when the player has closed the store: then
// his wallet tells whether he has it, at once or when he tries again. All stores that he opens share this object.
//
//     const UniResponse<AwardOwned> owned = co_await host.purchases->Buy(user, award, account);
//     if (owned.responseCode() != 0) host.purchases->Settle(*award);      // the player hears how it went
#include "loyalty/store/UserContext.h"

namespace Orvenna {

class Purchases : public Object {
public:
    // Several may play on a device: each has his own notes of what wasn't answered.
    explicit Purchases(Ref<Preferences> preferences, int64_t player = 0)
        : _preferences(std::move(preferences)), _player(player) {}

    // Waits until the purchase before it has ended. The code is 0 while nobody can tell whether the player has it.
    Task<UniResponse<AwardOwned>> Buy(const Ref<AwardsUserContext>& user, const Ref<Award>& award,
                                      const Ref<AwardsAccountInfo>& account);
    // Until then the player doesn't know of a purchase: when he tries again, he gets what he has bought before.
    void Settle(const Award& award);
    void Settle(const WalletResponse& wallet); // which he sees

private:
    Task<UniResponse<AwardOwned>> BuyAfter(Task<> last, Ref<AwardsUserContext> user, Ref<Award> award,
                                           Ref<AwardsAccountInfo> account);

    std::string KeyOf(const Award& award) const;

    const Ref<Preferences> _preferences;
    const int64_t _player;
    Task<> _last;
};

} // namespace Orvenna
