#pragma once
// The links that no other feature registers, and those with coupons, which come from outside the game.
//
//     internal://intent/mail                            internal://intent/settings?gameplay_state=True
//     internal://intent/task?tab=Daily                  internal://intent/play_zidor?location=london&room=kitchen
//     internal://intent/slots                           internal://intent/store
//     tolvanebingo://coupon/SPRING
#include "core/injection/Container.h"
#include "features/links/DeepLinks.h"

namespace Brackwen::Client {

void AddGamePlaces(DeepLinks& links, Container& services);

// Tells the player that a coupon can't be used, and why. During a round, it waits for the end.
Task<> RefuseCoupon(Ref<Container> services, std::string why);

} // namespace Brackwen::Client
