#pragma once
// Buys an award once, though the service's answer may get lost: then the player's wallet tells whether he has it, at
// once or when he tries again.
//
//     const UniResponse<AwardOwned> owned = co_await BuyOnce(user, host.preferences, award, account);
#include "loyalty/store/UserContext.h"

namespace Orvenna {

Task<UniResponse<AwardOwned>> BuyOnce(Ref<AwardsUserContext> user, Ref<Preferences> preferences, Ref<Award> award,
                                      Ref<AwardsAccountInfo> account);

} // namespace Orvenna
