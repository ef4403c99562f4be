#include "game/store/IAPPersistence.h"
#include "server/admin/AdminForm.h"
#include "server/admin/PlayerPage.h"

namespace Brackwen::Server {

using namespace AdminForm;

static JsonObject ShownAmount(FixedPointNumber amount) { return ShownNumber(amount.ToInt()); }
static std::string Indented(const std::string& json) { return json.empty() ? "" : JsonValue::Parse(json).ToJson(true); }

// Returns one entry for each element. Their ids are "0", "1" and so on.
template<class List, class Write> static JsonObject Numbered(const List& list, const Write& write) {
    JsonObject entries;
    for (const auto& each : list)
        entries.Set(std::to_string(entries.Count()), Collection(write(each), {.disabled = true}));
    return Collection(entries, {.disabled = true});
}

static JsonObject Finished(const std::vector<IAPCompletedTransaction>& transactions) {
    return Numbered(transactions, [](const IAPCompletedTransaction& transaction) {
        return JsonObject{
            {"BundleId", Shown(transaction.BundleId)},    {"IAP", Shown(transaction.IAP)},
            {"Store Item", Shown(transaction.StoreItem)}, {"Transaction Id", Shown(transaction.TransactionId)},
            {"Price", Shown(transaction.Price)},          {"Date", Shown(transaction.Date)}};
    });
}

JsonObject Purchases(const PlayerPage& page) {
    const IAPPersistence& iap = *page.Sim.IAPPersistence();
    const auto withOffer = [&](JsonObject entries, const std::string& offer) {
        if (page.ShowsOffers) entries.Set("OfferName", Shown(offer));
        return entries;
    };
    const auto reservation = [&](const auto& each) {
        const IAPReservation& reserved = each.second;
        return withOffer({{"IAP", Shown(reserved.IAP)},
                          {"StoreItem", Shown(reserved.StoreItem)},
                          {"TransactionId", Shown(reserved.TransactionId)}},
                         reserved.OfferName);
    };
    const auto verified = [&](const auto& each) {
        const IAPVerifiedTransaction& transaction = each.second;
        return withOffer({{"BundleId", Shown(transaction.BundleId)},
                          {"IAP", Shown(transaction.IAP)},
                          {"Store Item", Shown(transaction.StoreItem)},
                          {"Transaction Id", Shown(transaction.TransactionId)},
                          {"Price", Shown(transaction.Price)},
                          {"Additional Data", Shown(Indented(transaction.AdditionalData))},
                          {"Store Data", Shown(Indented(transaction.StoreData))},
                          {"Transaction Data", Shown(Indented(transaction.TransactionData))}},
                         transaction.OfferName);
    };
    return Collection({{"Last Transaction ID", ShownNumber(iap.GetLastTransactionID())},
                       {"FirstPurchaseAmount", ShownAmount(iap.FirstPurchaseAmount())},
                       {"FirstPurchaseDate", Shown(iap.FirstPurchaseDate())},
                       {"MaxPurchaseAmount", ShownAmount(iap.MaxPurchaseAmount())},
                       {"AveragePurchaseAmount", ShownAmount(iap.AverageTransactionSpend())},
                       {"TotalPurchaseAmount", ShownAmount(iap.TotalTransactionSpent())},
                       {"TotalTransactionCount", ShownNumber(iap.TotalTransactionCount())},
                       {"IAP Reservations", Numbered(iap.GetAllIAPReservations(), reservation)},
                       {"Verified Transactions", Numbered(iap.GetVerifiedTransactions(), verified)},
                       {"Completed Transactions", Finished(iap.GetCompletedTransactions())},
                       {"Failed Transactions", Finished(iap.GetFailedTransactions())}});
}

} // namespace Brackwen::Server
