#pragma once
// Buys an item of the shop, with whatever it costs. The player gets what he has paid for also if the screen on which he
// bought it closes meanwhile.
//
//     const ShopReceipt receipt = co_await BuyShopItem(services, {.Item = item, .Source = "store.chips"});
//     if (receipt.Result == ShopResult::Bought) Show(receipt.Loot);
//
// Money that was paid in an earlier session, which ended before he got anything for it:
//
//     for (const Ref<ShopItem>& item : FindPaidItems(services)) co_await DeliverPaidItem(services, {.Item = item});
#include "features/store/StoreServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

struct ShopOrder {
    Ref<ShopItem> Item;
    std::string OfferName; // that it belongs to; may be empty
    std::string Source;    // from where the player came to buy, for the telemetry
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

enum class ShopResult {
    Bought,
    Refused, // he can't pay it with what he has in the game, or may not buy it
    NotPaid, // he changed his mind, or the device's store refused
    Pending,
    Undelivered, // he has paid, and gets it later
};

struct ShopReceipt {
    ShopResult Result = ShopResult::Refused;
    std::vector<GeneratedLoot> Loot; // that he has got
};

Task<ShopReceipt> BuyShopItem(StoreServices services, ShopOrder order);

// Sets a screen's flag for as long as it lives: a purchase that fails unexpectedly doesn't keep the player from the
// next.
class ProcessingScope {
public:
    explicit ProcessingScope(Ref<BoolModel> isProcessing) : _isProcessing(std::move(isProcessing)) {
        _isProcessing->Set(true);
    }
    ~ProcessingScope() { _isProcessing->Set(false); }
    ProcessingScope(const ProcessingScope&) = delete;

private:
    const Ref<BoolModel> _isProcessing;
};

std::vector<Ref<ShopItem>> FindPaidItems(const StoreServices& services);
Task<ShopReceipt> DeliverPaidItem(StoreServices services, ShopOrder order);

} // namespace Brackwen::Client
