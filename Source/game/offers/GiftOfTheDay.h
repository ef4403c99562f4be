#pragma once
// The store's gift of the day. The day depends on the simulation's clock, not the device's, because the simulation's
// clock also determines when the gift expires.
//
//     if (const auto gift = GiftOfTheDay(sim)) dispatcher->Dispatch(New<ActivateFreeOfferInStoreCmd>(gift));
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Meta {

// Returns today's gift, or null if there is none. New players get a special gift.
ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim);

// Returns the name of a tab in the store that has something free for the player, such as the gift of the day. Returns
// an empty string if there is none.
std::string FindGiftTab(const Ref<MetaSimulation>& sim);

} // namespace Brackwen::Sim::Meta
