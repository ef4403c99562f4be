#pragma once
// Buys an item of the shop, whatever kind of price it has. The player gets what was paid for even if the screen closes
// in the meantime.
//
//     const ShopReceipt receipt = co_await BuyShopItem(services, {.Item = item, .Source = "store.chips"});
//     if (receipt.Result == ShopResult::Bought) Show(receipt.Loot);
//
// Items that were paid for in an earlier session, which ended before the player got them:
//
//     for (const Ref<ShopItem>& item : FindPaidItems(services)) co_await DeliverPaidItem(services, {.Item = item});
#include "features/store/StoreServices.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/binding/models/PrimitiveModel.h"

namespace Brackwen::Client {

struct ShopOrder {
    Ref<ShopItem> Item;
    std::string OfferName; // the offer to which it belongs; may be empty
    std::string Source;    // from where the player came to buy, for the telemetry
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

enum class ShopResult {
    Bought,
    Refused, // the player can't afford it in the game, or may not buy it
    NotPaid, // the player canceled, the device's store refused, or the server didn't answer
    Pending,
    Undelivered, // the player has paid, and gets it later
};

struct ShopReceipt {
    ShopResult Result = ShopResult::Refused;
    std::vector<GeneratedLoot> Loot; // rewards that the player has received
};

Task<ShopReceipt> BuyShopItem(StoreServices services, ShopOrder order);

// Whether the player has already paid for all pieces that are left, and is waiting for them.
bool IsOnItsWay(const StoreServices& services, const ShopItem& item);

// A payment may be pending until somebody else approves it. Pages call these functions before a purchase, so that no
// player pays for the same item twice by mistake.
bool IsPendingLimitReached(const StoreServices& services, const ShopItem& item); // if it is, the player is told
// Calls `buy` immediately if nothing is pending.
void AskIfPending(const StoreServices& services, const ShopItem& item, std::function<void()> buy,
                  std::function<void()> decline);

// Sets a screen's flag, and clears it at the end of the scope, so that a purchase that fails unexpectedly doesn't block
// the next one.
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

// Call it before you show how a purchase went. If the player has left the page and begun a round, dialogs would cover
// the cards, so this waits until the round is over.
Task<> WaitForRoundEnd(StoreServices services, Ref<IDataProvider> page);

} // namespace Brackwen::Client
