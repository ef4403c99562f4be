#pragma once
// The player's purchases for money, whether completed or still under way. Each purchase takes these steps, and each
// step is a command (IAPCommands.h, ShopCommands.h). After a crash, the client continues with the next one:
//
//     reserved       before the player pays: the item that the product is for
//     verified       the server has seen the receipt
//     claimed        the player has got the item
//     acknowledged   the platform's store knows it
//     completed      or failed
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
    std::string IAP, StoreItem; // the store's product, and the path of the shop item
    int32_t TransactionId = 0;  // counts the player's reservations
    std::string OfferName;      // may be empty
    static void Describe(DescriptionOf<IAPReservation>& type);
};

struct IAPVerifiedTransaction {
    std::string BundleId, IAP, StoreItem, TransactionId;
    std::string AdditionalData, StoreData, TransactionData; // JSON, as the server sent it
    FixedPointNumber Price;
    std::string OfferName;
    PurchaseStep CurrentStep = PurchaseStep::Default;
    std::string ReceiptId; // identifies its receipt, so that it is recognized if it is used again

    std::string StoreTransactionId() const; // identifies it in the platform's store
    static void Describe(DescriptionOf<IAPVerifiedTransaction>& type);
};

struct IAPCompletedTransaction {
    std::string BundleId, IAP, StoreItem, TransactionId;
    bool PurchaseSuccessful = false;
    FixedPointNumber Price;
    DateTime Date;
    bool IsExcludeFromAverage = false;
    std::string StoreTransactionId; // given by the platform's store
    static void Describe(DescriptionOf<IAPCompletedTransaction>& type);
};

struct MarketplaceCompletedTransaction { // paid with what the player has in the game
    std::string BundleId;                // the path of the shop item
    DateTime Date;
    static void Describe(DescriptionOf<MarketplaceCompletedTransaction>& type);
};

// The payment that took the latest step, even if it is completed by now.
struct LastPurchaseTransaction {
    DateTime Date;
    std::string TransactionId; // given by the platform's store
    PurchaseStep CurrentStep = PurchaseStep::Default;
    static void Describe(DescriptionOf<LastPurchaseTransaction>& type);
};

class IAPPersistence final : public MetaSimObject {
public:
    static constexpr size_t MAX_PURCHASING_RECORD = 100; // for each kind; only the latest are kept
    static constexpr int32_t MAX_GIVEN_UP = 5;           // for each product

    static void Describe(DescriptionOf<IAPPersistence>& type);

    // `iap` is the id of a product. A player can't pay for a product again while the first purchase is still under way.
    // A pointer is null if there is no such purchase, and valid until the next change.
    int32_t AddIAPReservation(const std::string& iap, const std::string& storeItem, const std::string& offerName);
    void RemoveIAPReservation(const std::string& iap) { _reservations.Remove(iap); }
    // For a payment that has failed. In case it comes in after all, the same item may be reserved again, even if it is
    // no longer sold: once for each reservation that was given up.
    void GiveUpIAPReservation(const std::string& iap);
    void UseGivenUp(const std::string& iap); // call this when the product is reserved again
    bool HasGivenUp(const std::string& iap, const std::string& storeItem) const;
    const std::string* GetGivenUpItem(const std::string& iap) const { return _givenUp.Find(iap); }
    void FlushIAPReservations(); // gives up all of them
    const IAPReservation* GetReservationInfo(const std::string& iap) const { return _reservations.Find(iap); }
    bool HasIAPReservation(const std::string& iap) const { return GetReservationInfo(iap) != nullptr; }

    // A receipt can only be used once, however long ago that was. A failed purchase doesn't use it up.
    bool HasUsedReceipt(const std::string& receiptId) const;
    // Takes over the purchases of the state that this one replaces: no receipt pays twice, and purchases that were
    // under way still arrive.
    void TakeOver(const IAPPersistence& former);
    void AddVerifiedTransaction(IAPVerifiedTransaction transaction);
    const IAPVerifiedTransaction* GetVerifiedTransaction(const std::string& iap) const { return _verified.Find(iap); }
    bool HasVerifiedTransaction(const std::string& iap) const { return GetVerifiedTransaction(iap) != nullptr; }
    // A transaction whose item the player hasn't got yet.
    const IAPVerifiedTransaction* GetUnclaimedTransaction(const std::string& storeItem) const;
    int32_t StepOf(const std::string& iap) const; // for content: the number of its step, or -1 without a transaction
    void AdvanceTransaction(const std::string& iap, PurchaseStep step); // does nothing without one
    void RemoveVerifiedTransaction(const std::string& iap, bool wasSuccessful, bool isExcludedFromAverage);

    std::vector<std::string> GetReservedAndVerifiedStoreItems() const; // the reserved ones first
    bool IsReservedOrVerified(const std::string& storeItem) const;

    void SaveMarketplaceTransaction(const std::string& storeItem);
    // Upgrades old saved states: they have no totals, and failed purchases are in _completed, too.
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

    // What the player has spent, in US dollars. All are 0 if the player has never paid.
    int32_t TotalTransactionCount() const noexcept { return _totalTransactionCount; }
    FixedPointNumber TotalTransactionSpent() const noexcept { return _totalPurchaseAmount; }
    FixedPointNumber MaxPurchaseAmount() const noexcept { return _maxPurchaseAmount; }
    FixedPointNumber FirstPurchaseAmount() const noexcept { return _firstPurchaseAmount; }
    DateTime FirstPurchaseDate() const noexcept { return _firstPurchaseDate; }
    FixedPointNumber LastPurchaseAmount() const { return AverageSpendBaseOnPurchaseNumber(1, false); }
    DateTime LastPurchaseDate() const { return _completed.empty() ? DateTime() : _completed.back().Date; }
    FixedPointNumber AverageTransactionSpend() const;
    FixedPointNumber AverageTransactionSpend(int32_t days) const; // over the last `days` days
    FixedPointNumber AverageSpendBaseOnPurchaseNumber(int32_t purchases, bool excludeTransaction) const;
    // The larger of the last purchase and the average of the last few. The first function skips purchases such as
    // rolling offers, which say little about what the player would spend.
    FixedPointNumber MaxOfAVGAndLastPurchase(int32_t purchases) const { return MaxOfAverage(purchases, true); }
    FixedPointNumber MaxOfAVGAndLastPurchaseIncludeRO(int32_t purchases) const {
        return MaxOfAverage(purchases, false);
    }

private:
    FixedPointNumber MaxOfAverage(int32_t purchases, bool excludeTransaction) const;
    int32_t GivenUpCount(const std::string& iap) const;
    void AddGivenUp(const std::string& iap, const std::string& storeItem, int32_t count);
    void CountSuccess(const IAPCompletedTransaction& transaction);

    Dictionary<std::string, IAPReservation> _reservations;
    // By product: the item of the last reservation that was given up, and how many were given up. Old saved states have
    // no counts: then it is 1.
    Dictionary<std::string, std::string> _givenUp;
    Dictionary<std::string, int32_t> _givenUpCounts;
    Dictionary<std::string, IAPVerifiedTransaction> _verified;
    std::vector<IAPCompletedTransaction> _completed, _failed; // the oldest first
    std::vector<std::string> _usedReceipts;                   // receipts of old purchases are only in _completed
    std::vector<MarketplaceCompletedTransaction> _marketplace;
    LastPurchaseTransaction _lastPurchase;
    int32_t _lastTransactionID = -1;

    // Totals of all purchases ever made.
    int32_t _totalTransactionCount = 0;
    FixedPointNumber _totalPurchaseAmount, _maxPurchaseAmount, _firstPurchaseAmount;
    DateTime _firstPurchaseDate;
};

} // namespace Brackwen::Sim::Meta
