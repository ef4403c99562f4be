// Processes the payments that the platform's store reports, including payments from earlier sessions.
#include "core/logging/QzLogger.h"
#include "features/services/purchases/IAPManager.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionExceptions.h"

#include <algorithm>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

static auto IsSameAs(const QzPaymentTransaction& payment) {
    return [&payment](const QzPaymentTransaction& other) {
        return other.productId == payment.productId && other.transactionId == payment.transactionId &&
               other.receipt == payment.receipt;
    };
}

// The store may report a payment several times, and a pending payment may get its transaction id later.
void IAPManager::AddOrUpdatePayment(const QzPaymentTransaction& payment) {
    if (payment.pending && std::ranges::any_of(_payments, IsSameAs(payment))) return;
    std::erase_if(_payments, IsSameAs(payment));
    std::erase_if(_payments, [&](const QzPaymentTransaction& other) {
        return other.pending && other.productId == payment.productId;
    });
    _payments.push_back(payment);
}

bool IAPManager::HasPayment(const std::string& productId) const {
    return std::ranges::find(_payments, productId, &QzPaymentTransaction::productId) != _payments.end();
}

// A payment without a player's id belongs to the player who is buying the product on this device. If nobody is buying
// it, the payment belongs to the current player if one of their purchases of the product, on any device, never
// delivered its item. Otherwise it may be another player's payment, and stays in the store until that player returns.
bool IAPManager::BelongsToPlayer(const QzPaymentTransaction& payment) const {
    if (payment.userId != 0) return payment.userId == QzID();
    const std::string& product = payment.productId;
    if (_memory.IsUnderWay(product)) return !WasRequestedByAnotherPlayer(product);
    // If the player has only just begun to buy the product, the reservation is for a payment that is still to come.
    if (Records().HasIAPReservation(product) && !IsBuying(product)) return true;
    return Records().GetGivenUpItem(product) && !WasRequestedByAnotherPlayer(product);
}

// Whether the server has ever confirmed the receipt.
bool IAPManager::IsVerified(const QzPaymentTransaction& payment) const {
    return Records().HasUsedReceipt(payment.transactionId) || Records().HasUsedReceipt(payment.receipt);
}

bool IAPManager::WasRequestedByAnotherPlayer(const std::string& productId) const {
    const KeptPayment* last = _memory.Find(productId);
    return last && last->QzID != QzID();
}

const PaymentRequest* IAPManager::RequestFor(const std::string& productId) const {
    const KeptPayment* last = _memory.Find(productId);
    return last && last->QzID == QzID() ? &last->Request : nullptr;
}

// Runs once during startup. Completes purchases whose items the player has already received, and gives up purchases for
// which the store has no payment.
Task<> IAPManager::FindOutstandingPurchases() {
    ForgetTask(ProcessPayments());
    std::vector<std::string> claimed;
    for (const auto& [product, verified] : Records().GetVerifiedTransactions())
        if (verified.CurrentStep != PurchaseStep::Default) claimed.push_back(product);
    for (const std::string& product : claimed) co_await Acknowledge({.ProductId = product});

    auto found = _store->GetOutstandingPurchases();
    co_await found.End();
    while (!found.HasSucceeded()) { // the phone may be offline
        QzLogger::LogWarning(LogChannel, "The store doesn't say what was paid for: {0}", MessageOf(found.Failure()));
        co_await Delay(*_clock, TimeSpan::FromMinutes(1));
        found = _store->GetOutstandingPurchases();
        co_await found.End();
    }
    for (const QzPaymentTransaction& payment : found.Result()) AddOrUpdatePayment(payment);
    co_await ProcessPayments();
    // Reservations that were made on another device are given up, too. If a payment arrives there, the product is
    // reserved again.
    std::vector<std::string> begun;
    for (const auto& [product, reservation] : Records().GetAllIAPReservations()) begun.push_back(product);
    for (const auto& [product, kept] : _memory.All()) begun.push_back(product);
    for (const std::string& product : begun)
        if (!HasPayment(product) && !IsBuying(product)) co_await GiveUpUnlessPaid(product, false);
}

// Takes all steps that are possible now, one after the other. If a run is already in progress, it checks all payments
// once more before it ends.
Task<> IAPManager::ProcessPayments() {
    _mustCheckAgain = true;
    if (!_processing || _processing.HasEnded()) _processing = ProcessAllPayments();
    return _processing;
}

Task<> IAPManager::ProcessAllPayments() {
    co_await Yield(); // lets ProcessPayments() set _processing first
    while (_isSignedIn && std::exchange(_mustCheckAgain, false)) {
        const std::vector newestFirst(_payments.rbegin(), _payments.rend()); // the player may be waiting for the newest
        for (const QzPaymentTransaction& payment : newestFirst) {
            co_await TakeNextStep(payment);
            if (_purchase && _mustCheckAgain) break; // process the new payment first: the player may be waiting for it
        }
    }
}

// Takes the payment's next step, depending on its progress in the player's records.
Task<> IAPManager::TakeNextStep(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    if (payment.pending) co_return EndPurchase(product, PaymentResult::Pending);
    if (Records().HasVerifiedTransaction(product)) co_return; // the player must receive the verified item first
    if (IsVerified(payment)) {
        _store->CompletePaymentTransaction(payment);
        std::erase_if(_payments, IsSameAs(payment));
        co_return;
    }
    if (!BelongsToPlayer(payment)) co_return;
    if (!Records().HasIAPReservation(product) && !co_await ReserveAgain(product)) {
        QzLogger::LogError(LogChannel, "Outstanding purchase was NOT reserved, unable to process purchase");
        co_return EndPurchase(product, PaymentResult::Failed);
    }
    co_await Verify(payment);
}

// Reserves the product again for a payment that arrives after its purchase was given up, here or on another device. The
// item in the player's records takes precedence, because this device may only remember an earlier purchase.
Task<bool> IAPManager::ReserveAgain(std::string productId) {
    const PaymentRequest* request = RequestFor(productId);
    const std::string* item = Records().GetGivenUpItem(productId);
    if (!item) return request ? Reserve(productId, *request, false) : CompletedTask(false);
    const bool isSame = request && request->StoreItem == *item;
    return Reserve(productId, isSame ? *request : PaymentRequest{.StoreItem = *item}, true);
}

// Whether the server has refused the receipt. Returns false if the server was unable to check it.
static bool IsRefused(const Task<bool>& check) {
    try {
        return check.Result(); // true: the server has checked the receipt and hasn't accepted it
    } catch (const SoftServerFirstFailureException&) {
        return true;
    } catch (...) {
        return false;
    }
}

// Has the server check the receipt. If it refuses the receipt or doesn't respond, ProcessPayments() retries within a
// few minutes. If the shop doesn't know the item, the store keeps the payment until a patch adds it.
Task<> IAPManager::Verify(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    const IAPReservation* reservation = Records().GetReservationInfo(product);
    if (!reservation || !_player->Sim()->Shop()->IsItemValid(reservation->StoreItem))
        co_return EndPurchase(product, PaymentResult::Failed);
    const std::string item = reservation->StoreItem;
    const auto verify = New<Sim::Meta::Commands::IAP::VerifyReceiptCmd>();
    verify->BundleId = _config->GetValue<std::string>("bundleIdentifier");
    verify->TransactionId = std::to_string(reservation->TransactionId);
    verify->ProviderTransactionId = payment.transactionId;
    verify->IAP = product;
    verify->Store = StoreName();
    verify->Receipt = payment.receipt;
    const Task<bool> check = _commands->CheckAndDispatchAsync(verify);
    co_await check.End();
    if (Records().HasVerifiedTransaction(product)) {
        // The player may be buying the same item right now, under another product id.
        if (_purchase && _purchase->storeItem == item)
            EndPurchase(_purchase->productId, PaymentResult::Paid);
        else
            _actions->TryTriggerAction("late_purchase");
        co_return;
    }
    QzLogger::LogError(LogChannel, "IAPManager.OnVerifyReceipt - failed - exception: {0} task.Result: False",
                       check.HasFailed() ? MessageOf(check.Failure()) : "NULL");
    if (IsRefused(check)) co_await Unreserve(product, false);
    EndPurchase(product, PaymentResult::Failed);
}

// Ignores payments that the server hasn't confirmed yet. They trigger "late_purchase" once they are confirmed.
bool IAPManager::HasFoundOutstandingPurchase() const {
    if (!_player->Sim()) return false;
    return std::ranges::any_of(Records().GetVerifiedTransactions(), [this](const auto& verified) {
        const IAPVerifiedTransaction& paid = verified.second;
        return paid.CurrentStep == PurchaseStep::Default && _player->Sim()->Shop()->IsItemValid(paid.StoreItem);
    });
}

Task<> IAPManager::ContinueOutstandingPurchases() { return ProcessPayments(); }

} // namespace Brackwen::Client
