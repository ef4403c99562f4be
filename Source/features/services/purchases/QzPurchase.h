#pragma once
// The platform's own store, which takes the player's money. Programs for platforms with a store supply it:
//
//     InstallPurchases(services, {New<PhoneStore>(), …});         // IAPManager.h
//
// It keeps each payment until the game completes it, also when the game ends before that. All calls, in both
// directions, are made on the main thread.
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
    std::string transactionId; // the payment's id; the store must tell the game's server the same one
    std::string receipt;       // the server finds the payment by this and the id
    bool pending = false;      // the store will decide later
    bool canceled = false;     // by the player
    int64_t userId = 0;        // the "qzid" of its payload; 0 if the store doesn't return that
};

class IPaymentListener {
public:
    virtual ~IPaymentListener() = default;
    virtual void ProductsRequestCompleted() = 0;
    // A success may follow a failure of the same payment, and may come long after the player has paid.
    virtual void PaymentTransactionSucceeded(const QzPaymentTransaction& payment) = 0;
    virtual void PaymentTransactionFailed(const QzPaymentTransaction& payment) = 0;
};

class QzPurchase {
public:
    virtual ~QzPurchase() = default;

    // Asks the store about these products. The listener gets the answer, and from now on all payments.
    virtual void Initialize(const std::vector<std::string>& productIds, const Ref<IPaymentListener>& listener) = 0;
    virtual std::optional<QzProduct> GetProduct(const std::string& productId) const = 0;

    virtual bool CanStartPaymentTransaction(const std::string& productId) const = 0;
    // The player waits until the listener gets the result. If the store's window closes without a result, report a
    // failure: a success may still follow.
    virtual void StartPaymentTransaction(const std::string& productId, const std::string& payload) = 0;

    virtual Task<std::vector<QzPaymentTransaction>> GetOutstandingPurchases() = 0; // payments not completed yet
    virtual void CompletePaymentTransaction(const QzPaymentTransaction& payment) = 0;
};

} // namespace Brackwen::Client
