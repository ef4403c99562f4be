#pragma once
// Purchases with money, in the device's own store. If the container has no such service, for instance without a
// network, nothing is sold for money, and the screens leave out what could only be bought that way.
//
//     if (const auto money = services.TryResolve<IInAppPurchases>())
//         if (!money->PriceOf(item->GetNameFirstRealProduct(money->ProviderName())).empty()) …
//
// The task of Pay ends when the game's server has checked the receipt. ShopPurchase.h then gives the player what was
// bought.
#include "content/Names.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <string>

namespace Brackwen::Client {

enum class PaymentResult {
    Paid,
    Failed,
    Canceled,
    Pending, // the store will decide later
    CutOff,  // the game's server doesn't answer, so the player couldn't pay
};

struct PaymentRequest {
    std::string IAPList;   // the content's name for the list of products with this price
    std::string StoreItem; // the path of the shop item
    std::string OfferName; // the offer to which it belongs; may be empty
    std::string Source;    // from where the player came to buy, for the telemetry
};
struct PaymentUse {
    std::string ProductId;
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

class IInAppPurchases {
public:
    static constexpr int32_t MAX_PENDING_PURCHASE_COUNT = 3; // for each IAP list

    virtual ~IInAppPurchases() = default;

    virtual std::string ProviderName() const = 0;     // the content lists the store's products by this name
    virtual bool ProductsRequestComplete() const = 0; // products are loaded; "load_product_complete" tells when
    virtual std::string PriceOf(const std::string& productId) const = 0; // "€4.99"; empty if the store doesn't sell it
    virtual int32_t PendingCount(const std::string& iapList) const = 0;
    // The number of payments for this shop item whose goods the player hasn't received yet.
    virtual int32_t AwaitedCount(const std::string& storeItem) const { return 0; }

    virtual Task<PaymentResult> Pay(PaymentRequest request) = 0;
    virtual bool IsPaying() const = 0; // the store's own window may cover the game
    // Completes the purchase after the player has received the item. Returns false if the next start has to try again.
    virtual Task<bool> Acknowledge(PaymentUse use) = 0;

    // Whether the player has paid for something in an earlier session, and can get it now (ShopPurchase.h). More may
    // come later, with the action "late_purchase". ContinueOutstandingPurchases() has the server check the receipts
    // that it hasn't confirmed.
    virtual bool HasFoundOutstandingPurchase() const { return false; }
    virtual Task<> ContinueOutstandingPurchases() { return CompletedTask(); }
};

} // namespace Brackwen::Client
