#pragma once
// What the device's own store sells for money. Where the container has no such service, as without a network, nothing
// is sold so, and the screens leave out what could only be bought with money.
//
//     if (const auto money = services.TryResolve<IInAppPurchases>())
//         if (!money->PriceOf(item->GetNameFirstRealProduct(money->ProviderName())).empty()) …
//
// Whoever pays hears of it when the game's server has seen the receipt. ShopPurchase.h then gives him what he bought.
#include "content/Names.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <string>

namespace Brackwen::Client {

enum class PaymentResult { Paid, Failed, Canceled, Pending }; // pending: the store will decide another day

struct PaymentRequest {
    std::string IAPList;   // the content's name for what is paid
    std::string StoreItem; // the path of the shop item
    std::string OfferName; // that it belongs to; may be empty
    std::string Source;    // from where the player came to buy, for the telemetry
};
struct PaymentUse {
    std::string ProductId;
    bool AlmostOutOfChips = false, IsRollingOffer = false;
};

class IInAppPurchases {
public:
    static constexpr int32_t MAX_PENDING_PURCHASE_COUNT = 3; // of each IAP list

    virtual ~IInAppPurchases() = default;

    virtual std::string ProviderName() const = 0;     // by which the content lists the store's products
    virtual bool ProductsRequestComplete() const = 0; // it has said what it sells; "load_product_complete" tells when
    virtual std::string PriceOf(const std::string& productId) const = 0; // "€4.99"; empty for what it doesn't sell
    virtual int32_t PendingCount(const std::string& iapList) const = 0;

    virtual Task<PaymentResult> Pay(PaymentRequest request) = 0;
    virtual bool IsPaying() const = 0;            // the store's own window may cover the game
    virtual void Acknowledge(PaymentUse use) = 0; // the player has got what he paid for

    // Payments of earlier sessions that brought him nothing yet. To go on with them has the server look at the
    // receipts. ShopPurchase.h gives him what he has paid for; "late_purchase" tells of more.
    virtual bool HasFoundOutstandingPurchase() const { return false; }
    virtual Task<> ContinueOutstandingPurchases() { return CompletedTask(); }
};

} // namespace Brackwen::Client
