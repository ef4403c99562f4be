#pragma once
// The store's gift for today. The day is the simulation's, not the device's, because the gift ends with it.
//
//     if (const auto gift = GiftOfTheDay(sim)) dispatcher->Dispatch(New<ActivateFreeOfferInStoreCmd>(gift));
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Meta {

// Newcomers get a gift of their own. Null on days without a gift.
ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim);

// Whether the player can take a gift. There may be two on the day on which a player stops being a newcomer.
bool IsGiftWaiting(const Ref<MetaSimulation>& sim);

} // namespace Brackwen::Sim::Meta
