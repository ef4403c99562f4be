#pragma once
// Registers the links that no other feature registers, and the coupon links from outside the game.
//
//     internal://intent/mail                            internal://intent/settings?gameplay_state=True
//     internal://intent/task?tab=Daily                  internal://intent/play_zidor?location=london&room=kitchen
//     internal://intent/slots                           internal://intent/store
//     tolvanebingo://coupon/SPRING
#include "core/injection/Container.h"
#include "features/links/DeepLinks.h"

namespace Brackwen::Client {

void AddGamePlaces(DeepLinks& links, Container& services);

// Tells the player why a coupon can't be redeemed. During a round, the message is delayed until the round has ended.
Task<> RefuseCoupon(Ref<Container> services, std::string reason);

} // namespace Brackwen::Client
