#pragma once
// The player got something from the shop, whatever it was paid with. Quests and offers listen to this.
#include "game/store/ProtoShopItem.h"

namespace Brackwen::Sim::Meta::Commands {

struct StoreItemPurchasedEvent {
    Ref<ProtoShopItem> Item;
    static void Describe(DescriptionOf<StoreItemPurchasedEvent>& type);
};

} // namespace Brackwen::Sim::Meta::Commands
