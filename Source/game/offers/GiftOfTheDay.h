#pragma once
// The store's gift for today. It ends with the day of the game, so it depends on that day, and not on the device's.
//
//     if (const auto gift = GiftOfTheDay(sim)) dispatcher->Dispatch(New<ActivateFreeOfferInStoreCmd>(gift));
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Meta {

// Newcomers have one of their own. Null on days without a gift.
ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim);

// Whether the player can take a gift. There may be two on the day on which a player stops being a newcomer.
bool IsGiftWaiting(const Ref<MetaSimulation>& sim);

} // namespace Brackwen::Sim::Meta
