// Payments of earlier sessions, and products that were only reserved then.
#include "core/logging/QzLogger.h"
#include "features/services/purchases/IAPManager.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"

#include <algorithm>

namespace Brackwen::Client {

// Handles what the store kept from earlier sessions. If the player has already got something for a payment, it isn't
// given again. All other payments stay in the store until their players have got theirs, too: that may be another
// player on this device, or one who has yet to sign in on a new device.
Task<> IAPManager::FindOutstandingPurchases() {
    const int32_t purchases = _purchaseCount;
    const auto found = _store->GetOutstandingPurchases();
    co_await found.End();
    if (!found.HasSucceeded()) {
        QzLogger::LogWarning(LogChannel, "The store doesn't say what was paid for: {0}", MessageOf(found.Failure()));
        co_return;
    }
    for (const QzPaymentTransaction& payment : found.Result()) {
        const std::string& product = payment.productId;
        if (payment.pending) {
            _pending.TryAdd(product, GenericIdOf(product));
        } else if (HasBroughtAll(payment)) {
            _store->CompletePaymentTransaction(payment);
        } else {
            _payments.TryAdd(product, payment);
            if (!Records().HasIAPReservation(product) && !Records().HasVerifiedTransaction(product) &&
                !co_await ReserveAgain(product))
                QzLogger::LogError(LogChannel, "Outstanding purchase was NOT reserved, unable to process purchase");
        }
    }
    _hasLooked = true;
    std::vector<std::string> claimed;
    for (const auto& [product, verified] : Records().GetVerifiedTransactions())
        if (verified.CurrentStep != PurchaseStep::Default) claimed.push_back(product);
    for (const std::string& product : claimed) co_await Acknowledge({.ProductId = product});
    // A purchase that began in the meantime has a reservation of which the store didn't know yet.
    for (const std::string& product : UnpaidProducts(found.Result()))
        if (purchases == _purchaseCount) co_await GiveUp(product);
}

// Products that a player began to pay for on this device, but that the store has no payment for. Purchases that were
// begun on other devices are ended there.
std::vector<std::string> IAPManager::UnpaidProducts(const std::vector<QzPaymentTransaction>& paid) const {
    std::vector<std::string> products;
    for (const auto& [product, kept] : _memory.All())
        if (std::ranges::find(paid, product, &QzPaymentTransaction::productId) == paid.end())
            products.push_back(product);
    return products;
}

// If another player has reserved the product, only that player's own session gives it up. The player may still be
// paying, perhaps in a bank's app, so the purchase is only forgotten at the next start.
Task<> IAPManager::GiveUp(std::string productId) {
    if (!RequestFor(productId)) co_return _memory.MarkAsFailed(productId);
    const KeptPayment begun = *_memory.Find(productId);
    const IAPReservation* reservation = Records().GetReservationInfo(productId);
    if (reservation && reservation->TransactionId == begun.ReservationId) co_await Unreserve(productId, false);
    if (begun.HasFailed)
        _memory.Forget(productId);
    else
        _memory.MarkAsFailed(productId);
}

// An item that the shop doesn't know may come with the next patch. Until then the store keeps the payment.
bool IAPManager::CanBeVerified(const std::string& productId) const {
    const IAPReservation* reservation = Records().GetReservationInfo(productId);
    return reservation && !IsOfAnother(productId) && _player->Sim()->Shop()->IsItemValid(reservation->StoreItem);
}

bool IAPManager::HasFoundOutstandingPurchase() const {
    if (!_player->Sim()) return false;
    // The store forgets a payment when the player has got something for it. If the game ended before the server was
    // told, only the server knows that the purchase isn't finished.
    const bool isUnclaimed = std::ranges::any_of(Records().GetVerifiedTransactions(), [this](const auto& verified) {
        const IAPVerifiedTransaction& paid = verified.second;
        return paid.CurrentStep == PurchaseStep::Default && _player->Sim()->Shop()->IsItemValid(paid.StoreItem);
    });
    return isUnclaimed || std::ranges::any_of(_payments, [this](const auto& found) {
               return !Records().HasVerifiedTransaction(found.first) && CanBeVerified(found.first);
           });
}

Task<> IAPManager::ContinueOutstandingPurchases() {
    std::vector<QzPaymentTransaction> waiting;
    for (const auto& [product, payment] : _payments)
        if (CanBeVerified(product)) waiting.push_back(payment);
    for (const QzPaymentTransaction& payment : waiting) co_await Verify(payment);
}

} // namespace Brackwen::Client
