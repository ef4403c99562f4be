#pragma once
// Functions for buying shop items, whether for real money or for in-game resources. Items that were paid for are
// delivered even if the screen closes in the meantime.
//
//     const ShopReceipt receipt = co_await BuyShopItem(services, {.Item = item, .Source = "store.chips"});
//     if (receipt.Result == ShopResult::Bought) Show(receipt.Loot);
//
// To deliver items that were paid for in an earlier session but not received:
//
//     for (const Ref<ShopItem>& item : FindPaidItems(services)) co_await DeliverPaidItem(services, {.Item = item});
#include "features/store/StoreServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

struct ShopOrder {
    Ref<ShopItem> Item;
    std::string OfferName; // the offer that contains the item; may be empty
    std::string Source;    // where the player started the purchase, for the telemetry
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

enum class ShopResult {
    Bought,
    Refused, // the player lacks the in-game resources, or isn't allowed to buy the item
    NotPaid, // the player cancelled, the device's store refused, or the server didn't respond
    Pending,
    Undelivered, // the player has paid, and will receive the item later
};

struct ShopReceipt {
    ShopResult Result = ShopResult::Refused;
    std::vector<GeneratedLoot> Loot; // rewards that the player has received
};

Task<ShopReceipt> BuyShopItem(StoreServices services, ShopOrder order);

// Whether the player has already paid for all remaining pieces of the item, and is waiting for their delivery.
bool IsAwaitingDelivery(const StoreServices& services, const ShopItem& item);

// A payment may be pending until someone else approves it. Screens call the next two functions before a purchase, so
// that players don't pay twice for the same item by mistake.

// Returns true and shows a message if the item can't be bought again at the moment.
bool RefuseIfPendingLimitReached(const StoreServices& services, const ShopItem& item);
// If a payment is pending, asks the player whether to buy the item anyway. Otherwise, calls `buy` immediately.
void AskIfPending(const StoreServices& services, const ShopItem& item, std::function<void()> buy,
                  std::function<void()> decline);

// Sets a screen's flag until the end of the scope. The flag is cleared even if the purchase throws, so that it doesn't
// block the next purchase.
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

// Call this before showing the result of a purchase. If the player has left the page and begun a round, this function
// waits for the end of the round, because dialogs would cover the cards.
Task<> WaitForRoundEnd(StoreServices services, Ref<IDataProvider> page);

} // namespace Brackwen::Client
