#pragma once
// What the store gives away today. It ends with the day of the game, so that day decides what it is, not the device's.
//
//     if (const auto gift = GiftOfTheDay(sim)) dispatcher->Dispatch(New<ActivateFreeOfferInStoreCmd>(gift));
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Meta {

// Newcomers have one of their own. Empty on days without a gift.
ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim);

// Whether the player can take one. There may be two on the day on which he is a newcomer no more.
bool IsGiftWaiting(const Ref<MetaSimulation>& sim);

} // namespace Brackwen::Sim::Meta
