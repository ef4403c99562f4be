#pragma once
// The player got something from the shop, whatever he paid with. Quests and offers look at it.
#include "game/store/ProtoShopItem.h"

namespace Brackwen::Sim::Meta::Commands {

struct StoreItemPurchasedEvent {
    Ref<ProtoShopItem> Item;
    static void Describe(DescriptionOf<StoreItemPurchasedEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
