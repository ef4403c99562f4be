// Handles the payments that the platform's store reports, from this session and from earlier ones.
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

static auto Is(const QzPaymentTransaction& payment) {
    return [&payment](const QzPaymentTransaction& other) {
        return other.productId == payment.productId && other.transactionId == payment.transactionId &&
               other.receipt == payment.receipt;
    };
}

// The store may report a payment several times, and a pending payment may get its transaction id later.
void IAPManager::Note(const QzPaymentTransaction& payment) {
    if (payment.pending && std::ranges::any_of(_payments, Is(payment))) return;
    std::erase_if(_payments, Is(payment));
    std::erase_if(_payments, [&](const QzPaymentTransaction& other) {
        return other.pending && other.productId == payment.productId;
    });
    _payments.push_back(payment);
}

bool IAPManager::HasPayment(const std::string& productId) const {
    return std::ranges::find(_payments, productId, &QzPaymentTransaction::productId) != _payments.end();
}

// A payment that doesn't name its player belongs to the player who is buying the product on this device. If nobody is
// buying it now, the payment belongs to this player if a purchase of theirs, begun here or on another device, never
// brought an item. Otherwise it may be another player's, and stays in the store until that player is back.
bool IAPManager::IsOwn(const QzPaymentTransaction& payment) const {
    if (payment.userId != 0) return payment.userId == QzID();
    const std::string& product = payment.productId;
    if (_memory.IsUnderWay(product)) return !IsOthers(product);
    // A purchase that is only beginning has reserved the product for its own payment, which is still to come.
    if (Records().HasIAPReservation(product) && !IsBuying(product)) return true;
    return Records().GetGivenUpItem(product) && !IsOthers(product);
}

// Whether the server has confirmed the receipt, however long ago.
bool IAPManager::IsVerified(const QzPaymentTransaction& payment) const {
    return Records().HasUsedReceipt(payment.transactionId) || Records().HasUsedReceipt(payment.receipt);
}

bool IAPManager::IsOthers(const std::string& productId) const {
    const KeptPayment* last = _memory.Find(productId);
    return last && last->QzID != QzID();
}

const PaymentRequest* IAPManager::RequestFor(const std::string& productId) const {
    const KeptPayment* last = _memory.Find(productId);
    return last && last->QzID == QzID() ? &last->Request : nullptr;
}

// Runs at the start of the game. Completes purchases whose items the player has already got, and gives up purchases for
// which the store has no payment.
Task<> IAPManager::FindOutstandingPurchases() {
    ForgetTask(BringForward());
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
    for (const QzPaymentTransaction& payment : found.Result()) Note(payment);
    co_await BringForward();
    // What was reserved on another device is given up, too. If a payment for it comes in there, it is reserved again.
    std::vector<std::string> begun;
    for (const auto& [product, reservation] : Records().GetAllIAPReservations()) begun.push_back(product);
    for (const auto& [product, kept] : _memory.All()) begun.push_back(product);
    for (const std::string& product : begun)
        if (!HasPayment(product) && !IsBuying(product)) co_await GiveUpUnlessPaid(product, false);
}

// Takes all steps that are possible now, one after the other, and ends when there are none left. If this is already
// under way, it looks at all payments once more.
Task<> IAPManager::BringForward() {
    _looksAgain = true;
    if (!_work || _work.HasEnded()) _work = BringAllForward();
    return _work;
}

Task<> IAPManager::BringAllForward() {
    co_await Yield(); // lets BringForward() set _work first
    while (_isSignedIn && std::exchange(_looksAgain, false)) {
        const std::vector newestFirst(_payments.rbegin(), _payments.rend()); // the player may be waiting for that one
        for (const QzPaymentTransaction& payment : newestFirst) {
            co_await TakeNextStep(payment);
            if (_purchase && _looksAgain) break; // what has come in may be what the player waits for: it goes first
        }
    }
}

// The records say how far the payment has come.
Task<> IAPManager::TakeNextStep(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    if (payment.pending) co_return End(product, PaymentResult::Pending);
    if (Records().HasVerifiedTransaction(product)) co_return; // the player gets that item first
    if (IsVerified(payment)) {
        _store->CompletePaymentTransaction(payment);
        std::erase_if(_payments, Is(payment));
        co_return;
    }
    if (!IsOwn(payment)) co_return;
    if (!Records().HasIAPReservation(product) && !co_await ReserveAgain(product)) {
        QzLogger::LogError(LogChannel, "Outstanding purchase was NOT reserved, unable to process purchase");
        co_return End(product, PaymentResult::Failed);
    }
    co_await Verify(payment);
}

// Reserves the product again for a payment that comes in after the purchase was given up, here or on another device.
// The server knows best what it was for: this device may only remember an earlier purchase of the product.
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
        return check.Result(); // true: the server has checked the receipt, but not accepted it
    } catch (const SoftServerFirstFailureException&) {
        return true;
    } catch (...) {
        return false;
    }
}

// If the shop doesn't know the item, a later patch may add it; until then, the store keeps the payment. If the server
// refuses the receipt or doesn't answer, the next BringForward() asks it again, some minutes later at most.
Task<> IAPManager::Verify(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    const IAPReservation* reservation = Records().GetReservationInfo(product);
    if (!reservation || !_player->Sim()->Shop()->IsItemValid(reservation->StoreItem))
        co_return End(product, PaymentResult::Failed);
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
            End(_purchase->productId, PaymentResult::Paid);
        else
            _actions->TryTriggerAction("late_purchase");
        co_return;
    }
    QzLogger::LogError(LogChannel, "IAPManager.OnVerifyReceipt - failed - exception: {0} task.Result: False",
                       check.HasFailed() ? MessageOf(check.Failure()) : "NULL");
    if (IsRefused(check)) co_await Unreserve(product, false);
    End(product, PaymentResult::Failed);
}

// Payments that the server has yet to confirm don't count, because there is nothing to give yet. Once they are
// confirmed, "late_purchase" is triggered.
bool IAPManager::HasFoundOutstandingPurchase() const {
    if (!_player->Sim()) return false;
    return std::ranges::any_of(Records().GetVerifiedTransactions(), [this](const auto& verified) {
        const IAPVerifiedTransaction& paid = verified.second;
        return paid.CurrentStep == PurchaseStep::Default && _player->Sim()->Shop()->IsItemValid(paid.StoreItem);
    });
}

Task<> IAPManager::ContinueOutstandingPurchases() { return BringForward(); }

} // namespace Brackwen::Client
