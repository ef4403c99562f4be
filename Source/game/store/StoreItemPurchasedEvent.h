#pragma once
// Published when the player receives an item from the shop, however it was paid for. Used by quests and offers.
#include "game/store/ProtoShopItem.h"

namespace Brackwen::Sim::Meta::Commands {

struct StoreItemPurchasedEvent {
    Ref<ProtoShopItem> Item;
    static void Describe(DescriptionOf<StoreItemPurchasedEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
