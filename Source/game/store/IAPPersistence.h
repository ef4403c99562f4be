#pragma once
// The player's in-app purchases, both completed and in progress. After a crash, the client continues each purchase with
// its next step. Each step has a command (IAPCommands.h, ShopCommands.h):
//
//     reserved       before the player pays; records which item the product is for
//     verified       the server has confirmed the receipt
//     claimed        the player has received the item
//     acknowledged   the platform's store has been told that the item was delivered
//     completed      successfully or not
//
//     sim->IAPPersistence()->TotalTransactionCount() > 0          // the player has paid before
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimObject.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Meta {

enum class PurchaseStep : int32_t { Default, Claimed, Acknowledge, Finish };
void Describe(DescriptionOf<PurchaseStep>& type);

struct IAPReservation {
    std::string IAP, StoreItem; // id of the store's product, and path of the shop item
    int32_t TransactionId = 0;  // sequence number among the player's reservations
    std::string OfferName;      // may be empty
    static void Describe(DescriptionOf<IAPReservation>& type);
};

struct IAPVerifiedTransaction {
    std::string BundleId, IAP, StoreItem, TransactionId;
    std::string AdditionalData, StoreData, TransactionData; // JSON, as the server sent it
    FixedPointNumber Price;
    std::string OfferName;
    PurchaseStep CurrentStep = PurchaseStep::Default;
    std::string ReceiptId; // identifies the receipt, so that it can't be used twice

    std::string StoreTransactionId() const; // identifies the payment in the platform's store
    static void Describe(DescriptionOf<IAPVerifiedTransaction>& type);
};

struct IAPCompletedTransaction {
    std::string BundleId, IAP, StoreItem, TransactionId;
    bool PurchaseSuccessful = false;
    FixedPointNumber Price;
    DateTime Date;
    bool IsExcludeFromAverage = false;
    std::string StoreTransactionId; // assigned by the platform's store
    static void Describe(DescriptionOf<IAPCompletedTransaction>& type);
};

struct MarketplaceCompletedTransaction { // a purchase that was paid for with in-game resources
    std::string BundleId;                // path of the shop item
    DateTime Date;
    static void Describe(DescriptionOf<MarketplaceCompletedTransaction>& type);
};

// The purchase that most recently reached a new step, even if it has been completed since.
struct LastPurchaseTransaction {
    DateTime Date;
    std::string TransactionId; // assigned by the platform's store
    PurchaseStep CurrentStep = PurchaseStep::Default;
    static void Describe(DescriptionOf<LastPurchaseTransaction>& type);
};

class IAPPersistence final : public MetaSimObject {
public:
    static constexpr size_t MAX_PURCHASING_RECORD = 100; // per kind of transaction; only the latest are kept
    static constexpr int32_t MAX_GIVEN_UP = 5;           // maximum number of given-up reservations per product

    static void Describe(DescriptionOf<IAPPersistence>& type);

    // `iap` is a product id. A player can't buy a product again while the previous purchase is still in progress.
    // Returned pointers are null if there is no such purchase. They are valid until the next change.
    int32_t AddIAPReservation(const std::string& iap, const std::string& storeItem, const std::string& offerName);
    void RemoveIAPReservation(const std::string& iap) { _reservations.Remove(iap); }
    // Gives up a reservation whose payment has failed. If the payment arrives after all, the item can be reserved
    // again, even if it is no longer sold: once for each reservation that was given up.
    void GiveUpIAPReservation(const std::string& iap);
    void RemoveGivenUp(const std::string& iap); // call this when the product is reserved again
    bool HasGivenUp(const std::string& iap, const std::string& storeItem) const;
    const std::string* GetGivenUpItem(const std::string& iap) const { return _givenUp.Find(iap); }
    void FlushIAPReservations(); // gives up all reservations
    const IAPReservation* GetReservationInfo(const std::string& iap) const { return _reservations.Find(iap); }
    bool HasIAPReservation(const std::string& iap) const { return GetReservationInfo(iap) != nullptr; }

    // Whether the receipt has already been used, no matter how long ago. A failed purchase doesn't use up its receipt.
    bool HasUsedReceipt(const std::string& receiptId) const;
    // Takes over the purchases of `former`, a state that this one replaces. Receipts that were used there can't be used
    // again, and purchases that were in progress are still delivered.
    void TakeOverPurchasesOf(const IAPPersistence& former);
    void AddVerifiedTransaction(IAPVerifiedTransaction transaction);
    const IAPVerifiedTransaction* GetVerifiedTransaction(const std::string& iap) const { return _verified.Find(iap); }
    bool HasVerifiedTransaction(const std::string& iap) const { return GetVerifiedTransaction(iap) != nullptr; }
    // Returns a transaction whose item the player hasn't received yet.
    const IAPVerifiedTransaction* GetUnclaimedTransaction(const std::string& storeItem) const;
    int32_t StepOf(const std::string& iap) const; // for content: the step's number, or -1 if there is no transaction
    void AdvanceTransaction(const std::string& iap, PurchaseStep step); // does nothing if there is no transaction
    void RemoveVerifiedTransaction(const std::string& iap, bool wasSuccessful, bool isExcludedFromAverage);

    std::vector<std::string> GetReservedAndVerifiedStoreItems() const; // reserved items come first
    bool IsReservedOrVerified(const std::string& storeItem) const;

    void SaveMarketplaceTransaction(const std::string& storeItem);
    // Upgrades saved states from older versions, which have no totals and keep failed purchases in _completed.
    void MigrateDataBeforeTrim();
    const Dictionary<std::string, IAPReservation>& GetAllIAPReservations() const noexcept { return _reservations; }
    const Dictionary<std::string, IAPVerifiedTransaction>& GetVerifiedTransactions() const noexcept {
        return _verified;
    }
    const std::vector<IAPCompletedTransaction>& GetCompletedTransactions() const noexcept { return _completed; }
    bool HasSuccessfulPurchase() const; // whether a completed transaction succeeded
    const std::vector<IAPCompletedTransaction>& GetFailedTransactions() const noexcept { return _failed; }
    const std::vector<MarketplaceCompletedTransaction>& GetMarketplaceTransactions() const noexcept {
        return _marketplace;
    }
    int32_t GetLastTransactionID() const noexcept { return _lastTransactionID; } // -1 before the first reservation
    const LastPurchaseTransaction& GetLastPurchaseTransaction() const noexcept { return _lastPurchase; }

    // The player's spending, in US dollars. All values are 0 if the player has never paid.
    int32_t TotalTransactionCount() const noexcept { return _totalTransactionCount; }
    FixedPointNumber TotalTransactionSpent() const noexcept { return _totalPurchaseAmount; }
    FixedPointNumber MaxPurchaseAmount() const noexcept { return _maxPurchaseAmount; }
    FixedPointNumber FirstPurchaseAmount() const noexcept { return _firstPurchaseAmount; }
    DateTime FirstPurchaseDate() const noexcept { return _firstPurchaseDate; }
    FixedPointNumber LastPurchaseAmount() const { return AverageSpendBaseOnPurchaseNumber(1, false); }
    DateTime LastPurchaseDate() const { return _completed.empty() ? DateTime() : _completed.back().Date; }
    FixedPointNumber AverageTransactionSpend() const;
    FixedPointNumber AverageTransactionSpend(int32_t days) const; // average over the last `days` days
    FixedPointNumber AverageSpendBaseOnPurchaseNumber(int32_t purchases, bool excludeTransaction) const;
    // Returns the last purchase or the average of the last `purchases` ones, whichever is larger. The first function
    // skips purchases such as rolling offers, because they say little about what the player would spend.
    FixedPointNumber MaxOfAVGAndLastPurchase(int32_t purchases) const { return MaxOfAverage(purchases, true); }
    FixedPointNumber MaxOfAVGAndLastPurchaseIncludeRO(int32_t purchases) const {
        return MaxOfAverage(purchases, false);
    }

private:
    FixedPointNumber MaxOfAverage(int32_t purchases, bool excludeTransaction) const;
    int32_t GivenUpCount(const std::string& iap) const;
    void AddGivenUp(const std::string& iap, const std::string& storeItem, int32_t count);
    void AddToTotals(const IAPCompletedTransaction& transaction);

    Dictionary<std::string, IAPReservation> _reservations;
    // Keyed by product: the item of the last reservation that was given up, and the number of given-up reservations. If
    // old saved states lack the number, it is 1.
    Dictionary<std::string, std::string> _givenUp;
    Dictionary<std::string, int32_t> _givenUpCounts;
    Dictionary<std::string, IAPVerifiedTransaction> _verified;
    std::vector<IAPCompletedTransaction> _completed, _failed; // oldest first
    std::vector<std::string> _usedReceipts;                   // receipts saved by older versions are only in _completed
    std::vector<MarketplaceCompletedTransaction> _marketplace;
    LastPurchaseTransaction _lastPurchase;
    int32_t _lastTransactionID = -1;

    // Totals of all purchases ever made.
    int32_t _totalTransactionCount = 0;
    FixedPointNumber _totalPurchaseAmount, _maxPurchaseAmount, _firstPurchaseAmount;
    DateTime _firstPurchaseDate;
};

} // namespace Brackwen::Sim::Meta
