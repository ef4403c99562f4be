#include "game/store/IAPPersistence.h"
#include "server/admin/AdminForm.h"
#include "server/admin/PlayerPage.h"

namespace Brackwen::Server {

using namespace AdminForm;

static JsonObject ReadOnlyAmount(FixedPointNumber amount) { return ReadOnlyNumber(amount.ToInt()); }
static std::string Indented(const std::string& json) { return json.empty() ? "" : JsonValue::Parse(json).ToJson(true); }

// Returns one entry for each element, with the ids "0", "1" and so on.
template<class List, class Write> static JsonObject Numbered(const List& list, const Write& write) {
    JsonObject entries;
    for (const auto& each : list)
        entries.Set(std::to_string(entries.Count()), Collection(write(each), {.disabled = true}));
    return Collection(entries, {.disabled = true});
}

static JsonObject FinishedTransactions(const std::vector<IAPCompletedTransaction>& transactions) {
    return Numbered(transactions, [](const IAPCompletedTransaction& transaction) {
        return JsonObject{{"BundleId", ReadOnlyText(transaction.BundleId)},
                          {"IAP", ReadOnlyText(transaction.IAP)},
                          {"Store Item", ReadOnlyText(transaction.StoreItem)},
                          {"Transaction Id", ReadOnlyText(transaction.TransactionId)},
                          {"Price", ReadOnlyText(transaction.Price)},
                          {"Date", ReadOnlyText(transaction.Date)}};
    });
}

JsonObject Purchases(const PlayerPage& page) {
    const IAPPersistence& iap = *page.Sim.IAPPersistence();
    const auto withOffer = [&](JsonObject entries, const std::string& offer) {
        if (page.ShowsOffers) entries.Set("OfferName", ReadOnlyText(offer));
        return entries;
    };
    const auto reservation = [&](const auto& each) {
        const IAPReservation& reserved = each.second;
        return withOffer({{"IAP", ReadOnlyText(reserved.IAP)},
                          {"StoreItem", ReadOnlyText(reserved.StoreItem)},
                          {"TransactionId", ReadOnlyText(reserved.TransactionId)}},
                         reserved.OfferName);
    };
    const auto verified = [&](const auto& each) {
        const IAPVerifiedTransaction& transaction = each.second;
        return withOffer({{"BundleId", ReadOnlyText(transaction.BundleId)},
                          {"IAP", ReadOnlyText(transaction.IAP)},
                          {"Store Item", ReadOnlyText(transaction.StoreItem)},
                          {"Transaction Id", ReadOnlyText(transaction.TransactionId)},
                          {"Price", ReadOnlyText(transaction.Price)},
                          {"Additional Data", ReadOnlyText(Indented(transaction.AdditionalData))},
                          {"Store Data", ReadOnlyText(Indented(transaction.StoreData))},
                          {"Transaction Data", ReadOnlyText(Indented(transaction.TransactionData))}},
                         transaction.OfferName);
    };
    return Collection({{"Last Transaction ID", ReadOnlyNumber(iap.GetLastTransactionID())},
                       {"FirstPurchaseAmount", ReadOnlyAmount(iap.FirstPurchaseAmount())},
                       {"FirstPurchaseDate", ReadOnlyText(iap.FirstPurchaseDate())},
                       {"MaxPurchaseAmount", ReadOnlyAmount(iap.MaxPurchaseAmount())},
                       {"AveragePurchaseAmount", ReadOnlyAmount(iap.AverageTransactionSpend())},
                       {"TotalPurchaseAmount", ReadOnlyAmount(iap.TotalTransactionSpent())},
                       {"TotalTransactionCount", ReadOnlyNumber(iap.TotalTransactionCount())},
                       {"IAP Reservations", Numbered(iap.GetAllIAPReservations(), reservation)},
                       {"Verified Transactions", Numbered(iap.GetVerifiedTransactions(), verified)},
                       {"Completed Transactions", FinishedTransactions(iap.GetCompletedTransactions())},
                       {"Failed Transactions", FinishedTransactions(iap.GetFailedTransactions())}});
}

} // namespace Brackwen::Server
