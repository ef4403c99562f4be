#include "game/store/IAPPersistence.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

QZ_ENUMERATION(PurchaseStep, Default, Claimed, Acknowledge, Finish)
QZ_SERIALIZED_RECORD(IAPReservation, IAP, StoreItem, TransactionId, OfferName)
QZ_SERIALIZED_RECORD(IAPVerifiedTransaction, BundleId, IAP, StoreItem, TransactionId, AdditionalData, StoreData,
                     TransactionData, Price, OfferName, CurrentStep, ReceiptId)
QZ_SERIALIZED_RECORD(IAPCompletedTransaction, BundleId, IAP, StoreItem, TransactionId, PurchaseSuccessful, Price, Date,
                     IsExcludeFromAverage, StoreTransactionId)
QZ_SERIALIZED_RECORD(MarketplaceCompletedTransaction, BundleId, Date)
QZ_SERIALIZED_RECORD(LastPurchaseTransaction, Date, TransactionId, CurrentStep)

void IAPPersistence::Describe(DescriptionOf<IAPPersistence>& type) {
    using Self = IAPPersistence;
    using Spent = FixedPointNumber (Self::*)() const;
    using SpentIn = FixedPointNumber (Self::*)(int32_t) const;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _reservations, _givenUp, _givenUpCounts, _verified, _completed, _failed, _usedReceipts,
            _marketplace, _lastPurchase, _lastTransactionID, _totalTransactionCount, _totalPurchaseAmount,
            _maxPurchaseAmount, _firstPurchaseAmount, _firstPurchaseDate)
    QZ_EACH(QZ_METHOD, HasIAPReservation, HasGivenUp, HasVerifiedTransaction, StepOf, TotalTransactionCount,
            TotalTransactionSpent, MaxPurchaseAmount, LastPurchaseAmount, LastPurchaseDate, MaxOfAVGAndLastPurchase,
            HasSuccessfulPurchase, FirstPurchaseAmount, FirstPurchaseDate, AverageSpendBaseOnPurchaseNumber,
            MaxOfAVGAndLastPurchaseIncludeRO, GetCompletedTransactions, GetFailedTransactions,
            GetLastPurchaseTransaction, GetLastTransactionID, GetReservedAndVerifiedStoreItems)
    type.Method("AverageTransactionSpend", static_cast<Spent>(&Self::AverageTransactionSpend));
    type.Method("AverageTransactionSpend", static_cast<SpentIn>(&Self::AverageTransactionSpend), {"days"});
    type.Property("CompletedTransactions", &Self::GetCompletedTransactions);
}

// Reads a key such as "apple_transaction_id". Its value may be a number, which is 0 if the payment has no id.
std::string IAPVerifiedTransaction::StoreTransactionId() const {
    if (AdditionalData.empty()) return {};
    const JsonValue data = JsonValue::Parse(AdditionalData);
    for (const auto& [key, value] : data.As<JsonObject>()) {
        if (key.find("transaction_id") == std::string::npos) continue;
        if (value.Is<std::string>()) return value.As<std::string>();
        if (value.Is<int64_t>() && value.As<int64_t>() != 0) return value.ToJson();
    }
    return {};
}

int32_t IAPPersistence::AddIAPReservation(const std::string& iap, const std::string& storeItem,
                                          const std::string& offerName) {
    _reservations.Add(iap, {iap, storeItem, _lastTransactionID + 1, offerName});
    ++_lastTransactionID;
    QzLogger::Log("IAPPersistence", Utils::LoggingLevel::Debug, "AddIAPReservation transaction_id:{0}",
                  _lastTransactionID);
    return _lastTransactionID;
}

int32_t IAPPersistence::GivenUpCount(const std::string& iap) const {
    const int32_t* count = _givenUpCounts.Find(iap);
    return count ? *count : _givenUp.Contains(iap);
}

void IAPPersistence::GiveUpIAPReservation(const std::string& iap) {
    const IAPReservation* reservation = GetReservationInfo(iap);
    if (!reservation) return;
    AddGivenUp(iap, reservation->StoreItem, 1);
    RemoveIAPReservation(iap);
}

void IAPPersistence::AddGivenUp(const std::string& iap, const std::string& storeItem, int32_t count) {
    _givenUpCounts[iap] = std::min(GivenUpCount(iap) + count, MAX_GIVEN_UP);
    _givenUp[iap] = storeItem;
}

void IAPPersistence::FlushIAPReservations() {
    while (_reservations.Count() > 0) GiveUpIAPReservation(std::string(_reservations.begin()->first));
}

void IAPPersistence::RemoveGivenUp(const std::string& iap) {
    const int32_t left = GivenUpCount(iap) - 1;
    if (left > 0) {
        _givenUpCounts[iap] = left;
    } else {
        _givenUpCounts.Remove(iap);
        _givenUp.Remove(iap);
    }
}

bool IAPPersistence::HasGivenUp(const std::string& iap, const std::string& storeItem) const {
    const std::string* item = _givenUp.Find(iap);
    return item && *item == storeItem;
}

bool IAPPersistence::HasUsedReceipt(const std::string& receiptId) const {
    if (receiptId.empty()) return false;
    return std::ranges::count(_usedReceipts, receiptId) ||
           std::ranges::any_of(_verified, [&](const auto& each) { return each.second.ReceiptId == receiptId; }) ||
           std::ranges::count(_completed, receiptId, &IAPCompletedTransaction::StoreTransactionId);
}

void IAPPersistence::TakeOverPurchasesOf(const IAPPersistence& former) {
    const auto addUsedReceipt = [this](const std::string& receipt) {
        if (!receipt.empty() && !HasUsedReceipt(receipt)) _usedReceipts.push_back(receipt);
    };
    std::ranges::for_each(former._usedReceipts, addUsedReceipt);
    for (const IAPCompletedTransaction& transaction : former._completed) addUsedReceipt(transaction.StoreTransactionId);
    for (const auto& [iap, storeItem] : former._givenUp) AddGivenUp(iap, storeItem, former.GivenUpCount(iap));
    for (const auto& [iap, transaction] : former._verified) {
        if (transaction.CurrentStep != PurchaseStep::Default)
            addUsedReceipt(transaction.ReceiptId);
        else if (!HasUsedReceipt(transaction.ReceiptId) && !_verified.TryAdd(iap, transaction))
            AddGivenUp(iap, transaction.StoreItem, 1); // the platform's store will report the payment again
    }
    for (const auto& [iap, reservation] : former._reservations)
        if (HasVerifiedTransaction(iap) || !_reservations.TryAdd(iap, reservation))
            AddGivenUp(iap, reservation.StoreItem, 1); // its payment may still arrive
    _lastTransactionID = std::max(_lastTransactionID, former._lastTransactionID);
}

void IAPPersistence::AddVerifiedTransaction(IAPVerifiedTransaction transaction) {
    std::string iap = transaction.IAP;
    _verified.Add(std::move(iap), std::move(transaction));
}

const IAPVerifiedTransaction* IAPPersistence::GetUnclaimedTransaction(const std::string& storeItem) const {
    for (const auto& [iap, transaction] : _verified)
        if (transaction.StoreItem == storeItem && transaction.CurrentStep == PurchaseStep::Default) return &transaction;
    return nullptr;
}

int32_t IAPPersistence::StepOf(const std::string& iap) const {
    const IAPVerifiedTransaction* transaction = GetVerifiedTransaction(iap);
    return transaction ? static_cast<int32_t>(transaction->CurrentStep) : -1;
}

void IAPPersistence::AdvanceTransaction(const std::string& iap, PurchaseStep step) {
    IAPVerifiedTransaction* transaction = _verified.Find(iap);
    if (!transaction) return;
    transaction->CurrentStep = step;
    _lastPurchase = {Sim()->Now().ToDateTime(), transaction->StoreTransactionId(), step};
}

template<class T> static void AddToLatest(std::vector<T>& records, T record) {
    records.push_back(std::move(record));
    constexpr auto cMax = static_cast<std::ptrdiff_t>(IAPPersistence::MAX_PURCHASING_RECORD);
    if (std::ssize(records) > cMax) records.erase(records.begin(), records.end() - cMax);
}

void IAPPersistence::RemoveVerifiedTransaction(const std::string& iap, bool wasSuccessful, bool isExcludedFromAverage) {
    AdvanceTransaction(iap, PurchaseStep::Finish);
    const IAPVerifiedTransaction* verified = GetVerifiedTransaction(iap);
    if (!verified) return;
    const IAPCompletedTransaction completed{.BundleId = verified->BundleId,
                                            .IAP = iap,
                                            .StoreItem = verified->StoreItem,
                                            .TransactionId = verified->TransactionId,
                                            .PurchaseSuccessful = wasSuccessful,
                                            .Price = verified->Price,
                                            .Date = Sim()->Now().ToDateTime(),
                                            .IsExcludeFromAverage = isExcludedFromAverage,
                                            .StoreTransactionId = verified->StoreTransactionId()};
    AddToLatest(wasSuccessful ? _completed : _failed, completed);
    if (wasSuccessful) {
        _usedReceipts.push_back(verified->ReceiptId);
        AddToTotals(completed);
    }
    _verified.Remove(iap);
}

void IAPPersistence::AddToTotals(const IAPCompletedTransaction& transaction) {
    if (_firstPurchaseAmount == FixedPointNumber::Zero) {
        _firstPurchaseAmount = transaction.Price;
        _firstPurchaseDate = transaction.Date;
    }
    _maxPurchaseAmount = std::max(_maxPurchaseAmount, transaction.Price);
    _totalPurchaseAmount = _totalPurchaseAmount + transaction.Price;
    ++_totalTransactionCount;
}

void IAPPersistence::MigrateDataBeforeTrim() {
    constexpr auto cWasPaid = &IAPCompletedTransaction::PurchaseSuccessful;
    if (_totalTransactionCount > 0 || std::ranges::none_of(_completed, cWasPaid)) return;
    const auto failed = std::ranges::stable_partition(_completed, cWasPaid);
    _failed.insert(_failed.end(), failed.begin(), failed.end());
    _completed.erase(failed.begin(), failed.end());
    _maxPurchaseAmount = _totalPurchaseAmount = FixedPointNumber::Zero;
    for (const IAPCompletedTransaction& transaction : _completed) AddToTotals(transaction);
    const auto first = std::ranges::min_element(_completed, {}, &IAPCompletedTransaction::Date);
    _firstPurchaseAmount = first->Price;
    _firstPurchaseDate = first->Date;
}

bool IAPPersistence::HasSuccessfulPurchase() const {
    return std::ranges::any_of(_completed, &IAPCompletedTransaction::PurchaseSuccessful);
}

std::vector<std::string> IAPPersistence::GetReservedAndVerifiedStoreItems() const {
    std::vector<std::string> items;
    for (const auto& [iap, reservation] : _reservations) items.push_back(reservation.StoreItem);
    for (const auto& [iap, transaction] : _verified) items.push_back(transaction.StoreItem);
    return items;
}

bool IAPPersistence::IsReservedOrVerified(const std::string& storeItem) const {
    const std::vector<std::string> items = GetReservedAndVerifiedStoreItems();
    return std::ranges::find(items, storeItem) != items.end();
}

void IAPPersistence::SaveMarketplaceTransaction(const std::string& storeItem) {
    AddToLatest(_marketplace, {storeItem, Sim()->Now().ToDateTime()});
}

// Returns the average price of the latest purchases, from newest to oldest, until `shouldContinue` returns false.
template<class F>
static FixedPointNumber Average(const std::vector<IAPCompletedTransaction>& completed, bool excludeTransaction,
                                const F& shouldContinue) {
    FixedPointNumber sum;
    int32_t count = 0;
    for (auto at = completed.rbegin(); at != completed.rend() && shouldContinue(*at, count); ++at) {
        if (excludeTransaction && at->IsExcludeFromAverage) continue;
        sum = sum + at->Price;
        ++count;
    }
    return count > 0 ? sum / count : FixedPointNumber::Zero;
}

FixedPointNumber IAPPersistence::AverageTransactionSpend() const {
    return _totalTransactionCount > 0 ? _totalPurchaseAmount / _totalTransactionCount : FixedPointNumber::Zero;
}

FixedPointNumber IAPPersistence::AverageTransactionSpend(int32_t days) const {
    const DateTime now = Sim()->Now().ToDateTime();
    return Average(_completed, false, [&](const IAPCompletedTransaction& transaction, int32_t) {
        return now - transaction.Date < TimeSpan::FromDays(days);
    });
}

FixedPointNumber IAPPersistence::AverageSpendBaseOnPurchaseNumber(int32_t purchases, bool excludeTransaction) const {
    return Average(_completed, excludeTransaction,
                   [&](const IAPCompletedTransaction&, int32_t count) { return count < purchases; });
}

FixedPointNumber IAPPersistence::MaxOfAverage(int32_t purchases, bool excludeTransaction) const {
    return std::max(AverageSpendBaseOnPurchaseNumber(1, excludeTransaction),
                    AverageSpendBaseOnPurchaseNumber(purchases, excludeTransaction));
}

} // namespace Brackwen::Sim::Meta
