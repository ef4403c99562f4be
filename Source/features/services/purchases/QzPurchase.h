#pragma once
// The platform's own store, which takes the player's money. Implemented by programs for platforms with a store:
//
//     InstallPurchases(services, {New<PhoneStore>(), …});         // declared in IAPManager.h
//
// The store keeps each payment until the game completes it, even if the game is restarted in between. All calls in both
// directions are made on the main thread.
#include "content/Names.h"
#include "runtime/tasks/Task.h"

#include <optional>
#include <string>
#include <vector>

namespace Brackwen::Client {

struct QzProduct {
    std::string productId;
    std::string PriceDisplay; // "€4.99"
};

struct QzPaymentTransaction {
    std::string productId;
    std::string transactionId; // the payment's id; the store must report the same id to the game's server
    std::string receipt;       // the server finds the payment by the receipt and the transaction id
    bool pending = false;      // the store hasn't accepted or refused the payment yet
    bool canceled = false;     // cancelled by the player
    int64_t userId = 0;        // the "qzid" in the payment's payload; 0 if the store doesn't return it
};

class IPaymentListener {
public:
    virtual ~IPaymentListener() = default;
    virtual void ProductsRequestCompleted() = 0;
    // A payment may succeed after it was reported as failed, and long after the player has paid.
    virtual void PaymentTransactionSucceeded(const QzPaymentTransaction& payment) = 0;
    virtual void PaymentTransactionFailed(const QzPaymentTransaction& payment) = 0;
};

class QzPurchase {
public:
    virtual ~QzPurchase() = default;

    // Requests these products from the store. The listener is notified of the result, and of all payments from now on.
    virtual void Initialize(const std::vector<std::string>& productIds, const Ref<IPaymentListener>& listener) = 0;
    virtual std::optional<QzProduct> GetProduct(const std::string& productId) const = 0;

    virtual bool CanStartPaymentTransaction(const std::string& productId) const = 0;
    // Must report a result to the listener, because the player is waiting for it. If the store's window closes without
    // a result, report a failure. A success may still follow.
    virtual void StartPaymentTransaction(const std::string& productId, const std::string& payload) = 0;

    virtual Task<std::vector<QzPaymentTransaction>> GetOutstandingPurchases() = 0; // payments that aren't completed
    virtual void CompletePaymentTransaction(const QzPaymentTransaction& payment) = 0;
};

} // namespace Brackwen::Client
