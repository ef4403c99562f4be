#pragma once
// Purchases for real money in the device's own store. If the container has no such service, for example without a
// network, nothing is sold for real money, and the screens hide items that have no other price.
//
//     if (const auto money = services.TryResolve<IInAppPurchases>())
//         if (!money->PriceOf(item->GetNameFirstRealProduct(money->ProviderName())).empty()) …
//
// Pay() completes once the game's server has checked the receipt. Functions in ShopPurchase.h then deliver the item.
#include "content/Names.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <string>

namespace Brackwen::Client {

enum class PaymentResult {
    Paid,
    Failed,
    Canceled,
    Pending, // the store hasn't accepted or refused the payment yet
    CutOff,  // the game's server didn't respond, so the player couldn't pay
};

struct PaymentRequest {
    std::string IAPList;   // the content's name for the list of products with this price
    std::string StoreItem; // the path of the shop item
    std::string OfferName; // the offer that contains the item; may be empty
    std::string Source;    // where the player started the purchase, for the telemetry
};
struct PaymentUse {
    std::string ProductId;
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

class IInAppPurchases {
public:
    static constexpr int32_t MAX_PENDING_PURCHASE_COUNT = 3; // per IAP list

    virtual ~IInAppPurchases() = default;

    virtual std::string ProviderName() const = 0;     // the store's name in the content's product lists
    virtual bool ProductsRequestComplete() const = 0; // becomes true with the action "load_product_complete"
    virtual std::string PriceOf(const std::string& productId) const = 0; // "€4.99"; empty if the store doesn't sell it
    virtual int32_t PendingCount(const std::string& iapList) const = 0;
    // Returns the number of payments for this shop item whose goods the player hasn't received yet.
    virtual int32_t AwaitedCount(const std::string& storeItem) const { return 0; }

    virtual Task<PaymentResult> Pay(PaymentRequest request) = 0;
    virtual bool IsPaying() const = 0; // while true, the store's own window may cover the game
    // Completes a purchase after the item was delivered. Returns false if the game has to retry at its next start.
    virtual Task<bool> Acknowledge(PaymentUse use) = 0;

    // Whether an item that was paid for in an earlier session can be delivered now (ShopPurchase.h). Payments that are
    // confirmed later trigger the action "late_purchase". ContinueOutstandingPurchases() has the server check the
    // receipts that it hasn't confirmed yet.
    virtual bool HasFoundOutstandingPurchase() const { return false; }
    virtual Task<> ContinueOutstandingPurchases() { return CompletedTask(); }
};

} // namespace Brackwen::Client
