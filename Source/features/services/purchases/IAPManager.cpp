#include "features/services/purchases/IAPManager.h"

#include "core/logging/QzLogger.h"
#include "engine/device/KeptFiles.h"
#include "game/EventDomains.h"
#include "game/player/Player.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPLists.h"
#include "game/store/IAPPersistence.h"
#include "runtime/io/Files.h"
#include "screens/frame/TaskExtensions.h"
#include "session/SessionExceptions.h"
#include "session/accounts/PhoneSdks.h"

#include <algorithm>

namespace Brackwen::Client {

using namespace Sim::Meta::Commands::IAP;
using DeferredClient::ForgetTask;
using DeferredClient::WithTimeout;

static std::string ProviderIn(const Config::QzConfig& config) {
    const auto wanted = config.GetValue<std::string>("qzpurchase.force_provider");
    if (wanted.empty()) return "google";
    if (wanted == "default" || wanted == "apple" || wanted == "google") return wanted;
    QzLogger::LogError(IAPManager::LogChannel, "Invalid provider name {0}", wanted);
    return "default";
}

IAPManager::IAPManager(Container& services, PurchaseHost host)
    : _host(std::move(host)), _store(_host.Store), _config(services.Resolve<Config::QzConfig>()),
      _content(services.Resolve<IProtoResolver>()), _clock(services.Resolve<IClock>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _commands(services.Resolve<DeferredClient::CommandDispatcher>()), _batch(services.Resolve<CommandBatch>()),
      _actions(services.Resolve<UIActionRegistry>()), _services(RefTo(&services)), _providerName(ProviderIn(*_config)),
      _memory(services.Resolve<Engine::Preferences>()) {}

int64_t IAPManager::QzID() const { return _player->Sim()->Player()->QzID(); }

void IAPManager::InitializeQzPurchase() {
    if (std::exchange(_isInitialized, true)) return;
    const auto providers = _config->GetValueAsBuildConfig("qzpurchase.providers");
    if (providers->IsEmpty()) {
        QzLogger::LogError(LogChannel, "No QzPurchase providers");
        return QzLogger::LogError(LogChannel, "No IAP found in protodata.");
    }
    if (!providers->GetValueAsDictionary<JsonValue>(_providerName))
        return QzLogger::LogError(LogChannel, "No QzPurchase provider for specific platform");
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [this](const AppStateChangedEvent& event) {
        if (event.StateChange == AppStateChange::Unpaused) _failures.ResetPurchaseFailureTimers(_clock->Elapsed());
    });
    _services.Lock()->Resolve<DeferredClient::IFrameUpdateRegistry>()->RegisterForUpdate(RefTo(this));
    _askedProducts = FindProducts();
    _store->Initialize(_askedProducts, RefTo(this));
}

// The products in the last session's content, or else those that the game came with.
std::vector<std::string> IAPManager::FindProducts() const {
    const std::string known = _host.PlayerFolder + "/" + IAP_LIST_JSON_FILE;
    if (FileExists(known)) {
        try {
            return ProductsIn(JsonValue::Parse(ReadTextFile(known)), _providerName);
        } catch (const Exception& failure) {
            QzLogger::LogWarning(LogChannel, "{0} can't be read: {1}", IAP_LIST_JSON_FILE, failure.Message());
        }
    }
    return ProductsIn(JsonValue::Parse(_host.InstalledFiles.LoadStreamingAssetText(IAP_LIST_JSON_FILE)), _providerName);
}

void IAPManager::KeepNewProducts() const {
    const JsonValue lists = DescribeIAPLists(*_content);
    const auto isKnown = [&](const std::string& product) {
        return std::ranges::find(_askedProducts, product) != _askedProducts.end();
    };
    if (!std::ranges::all_of(ProductsIn(lists, _providerName), isKnown))
        Engine::TryWriteFileWhole(_host.PlayerFolder + "/" + IAP_LIST_JSON_FILE, lists.ToJson());
}

void IAPManager::ProductsRequestCompleted() {
    _isProductsRequestComplete = true;
    _actions->TryTriggerAction("load_product_complete");
}

std::string IAPManager::PriceOf(const std::string& productId) const {
    const auto product = productId.empty() ? std::nullopt : _store->GetProduct(productId);
    return product ? product->PriceDisplay : "";
}

int32_t IAPManager::PendingCount(const std::string& iapList) const {
    return static_cast<int32_t>(
        std::ranges::count_if(_pending, [&](const auto& pending) { return pending.second == iapList; }));
}

std::string IAPManager::GenericIdOf(const std::string& productId) const {
    std::string name = productId;
    for (const Ref<ProtoIAPList>& list : AllIAPLists(*_content))
        if (list->Sells(productId)) name = list->Name(); // the last one counts
    return name;
}

// Whether the platform's store may have a payment for the product. Until the store has said which payments it has, any
// purchase that another player began may be among them. Afterwards, a purchase without a payment was given up.
bool IAPManager::MayBePaid(const std::string& productId) const {
    return _payments.Contains(productId) || _pending.Contains(productId) || (!_hasLooked && IsOfAnother(productId));
}

// Two players of this device may have reserved the same product, one of them on another device. If the payment doesn't
// say whose it is, it belongs to the player who began it on this device, unless that attempt has failed.
bool IAPManager::IsOfAnother(const std::string& productId) const {
    const QzPaymentTransaction* payment = _payments.Find(productId);
    if (payment && payment->userId != 0) return payment->userId != QzID();
    const KeptPayment* begun = _memory.Find(productId);
    return begun && begun->QzID != QzID() && !begun->HasFailed;
}

// Returns a product that no other purchase is under way for, not even one by another player on this device: the player
// who reserved the product would get what is paid for. Products that other devices have reserved come last, because
// they may never be paid for.
std::string IAPManager::GetAvailableIAPFromList(const std::string& iapList) const {
    const auto lists = AllIAPLists(*_content);
    const auto list = std::ranges::find(lists, iapList, &ProtoIAPList::Name);
    if (list == lists.end()) {
        QzLogger::LogError(LogChannel, "Requested IAPList {0} not defined", iapList);
        return {};
    }
    const std::vector<std::string>* sold = (*list)->IAPsByProvider.Find(_providerName);
    if (!sold) {
        QzLogger::LogError(LogChannel, "Provider {0} not found in IAPList {1}", _providerName, iapList);
        return {};
    }
    // The store may still report a payment that it has called failed. Then the memory has to know what that player
    // wanted, and it keeps only the last purchase of a product. So products that another player has tried to buy here
    // come last.
    std::vector<std::string> products = *sold;
    std::ranges::stable_partition(
        products, [this](const std::string& product) { return !_memory.Find(product) || RequestFor(product); });
    const auto isFree = [this](const std::string& product) {
        return !Records().HasIAPReservation(product) && !Records().HasVerifiedTransaction(product) &&
               !MayBePaid(product);
    };
    const auto isOnlyReservedElsewhere = [this](const std::string& product) {
        return !Records().HasVerifiedTransaction(product) && !RequestFor(product) && !MayBePaid(product);
    };
    auto found = std::ranges::find_if(products, isFree);
    if (found == products.end()) found = std::ranges::find_if(products, isOnlyReservedElsewhere);
    return found == products.end() ? "" : *found;
}

// An exception isn't shown to the player, and counts like a refusal: the purchase continues another time.
Task<bool> IAPManager::Execute(Ref<ISimCommand> command) {
    const Task<bool> executed = _commands->CheckAndDispatchAsync(command);
    co_await executed.End();
    if (executed.HasFailed())
        QzLogger::LogError(LogChannel, "{0} - failed - exception: {1}", command.AsObject()->GetType().Name(),
                           MessageOf(executed.Failure()));
    co_return executed.HasSucceeded() && executed.Result();
}

// The player can't do anything else in the meantime, so this has a time limit.
Task<bool> IAPManager::IsUploaded() {
    const Task<> uploaded = _batch->FlushPendingBatchAsync();
    co_await WithTimeout(*_clock, uploaded, TimeSpan::FromMinutes(1), [] {});
    co_return uploaded.HasSucceeded();
}

static Dictionary<std::string, std::string> Telemetry(const PaymentRequest* request) {
    return request ? Dictionary<std::string, std::string>{{"source", request->Source}}
                   : Dictionary<std::string, std::string>();
}

Task<bool> IAPManager::Reserve(std::string productId, PaymentRequest request) {
    const auto reserve = New<ReserveIAPCmd>();
    reserve->IAP = productId;
    reserve->StoreItem = request.StoreItem;
    reserve->OfferName = request.OfferName;
    reserve->AdditionalIapBIData = Telemetry(&request);
    if (!co_await Execute(reserve)) co_return false;
    _memory.Keep(productId, {request, QzID(), Records().GetReservationInfo(productId)->TransactionId});
    co_return true;
}

// Once the player has paid, the server has to know what for, whatever happens to this game.
Task<bool> IAPManager::ReserveAtServer(std::string productId, PaymentRequest request) {
    if (!co_await Reserve(productId, std::move(request))) co_return false;
    if (co_await IsUploaded()) co_return true;
    co_await Unreserve(productId, false);
    _memory.Forget(productId);
    co_return false;
}

const PaymentRequest* IAPManager::RequestFor(const std::string& productId) const {
    const KeptPayment* kept = _memory.Find(productId);
    return kept && kept->QzID == QzID() ? &kept->Request : nullptr;
}

// A payment may still succeed when this game or another device has given up on it.
Task<bool> IAPManager::ReserveAgain(std::string productId) {
    const PaymentRequest* request = RequestFor(productId);
    return request ? Reserve(std::move(productId), *request) : CompletedTask(false);
}

Task<bool> IAPManager::Unreserve(std::string productId, bool canceled) {
    const IAPReservation* reservation = Records().GetReservationInfo(productId);
    if (!reservation) return CompletedTask(false);
    const auto unreserve = New<UnReserveIAPCmd>();
    unreserve->IAP = productId;
    unreserve->TransactionId = std::to_string(reservation->TransactionId);
    unreserve->StoreItem = reservation->StoreItem;
    unreserve->Canceled = canceled;
    unreserve->AdditionalIapBIData = Telemetry(RequestFor(productId));
    return _lastUnreserve = Execute(unreserve);
}

void IAPManager::ReportAttempt(const std::string& productId) const {
    for (const Ref<ProtoIAPList>& list : AllIAPLists(*_content))
        if (list->Sells(productId))
            return _services.Lock()->Resolve<QzHexabondManager>()->TrackPurchaseAttempt(
                productId, _config->GetValue<std::string>("bundleIdentifier"), "USD", list->Price.ToDouble());
}

Task<PaymentResult> IAPManager::Pay(PaymentRequest request) {
    if (_purchase || !_player->Sim()) co_return PaymentResult::Failed;
    const std::string product = GetAvailableIAPFromList(request.IAPList);
    if (product.empty()) {
        QzLogger::LogError(LogChannel, "No available IAPs found for IAPList {0}", request.IAPList);
        co_return PaymentResult::Failed;
    }
    if (PriceOf(product).empty()) {
        QzLogger::LogError(
            LogChannel, "Available IAP: {0} is not a valid real product in the OS store. Aborting purchase.", product);
        co_return PaymentResult::Failed;
    }
    if (!_store->CanStartPaymentTransaction(product)) {
        QzLogger::LogError(LogChannel, "Unable to make IAP purchases at this time");
        co_return PaymentResult::Failed;
    }
    const Task<PaymentResult> ended = _purchase.emplace(Purchase{product, {}}).ended.GetTask();
    ++_purchaseCount;
    ReportAttempt(product);
    if (Records().HasIAPReservation(product)) co_await Unreserve(product, false);
    if (!co_await ReserveAtServer(product, request)) {
        End(product, PaymentResult::Failed);
    } else if (!MayBePaid(product)) { // an earlier payment that failed at first may have come in, and counts for this
        const JsonObject payload{{"qzid", std::to_string(QzID())},
                                 {"store_item", request.StoreItem},
                                 {"pid", std::to_string(Records().GetReservationInfo(product)->TransactionId)}};
        _store->StartPaymentTransaction(product, JsonValue(payload).ToJson());
    }
    co_return co_await ended;
}

// Returns whether a purchase was waiting for this result.
bool IAPManager::End(const std::string& productId, PaymentResult result) {
    if (!_purchase || _purchase->productId != productId) return false;
    const TaskCompletionSource<PaymentResult> ended = _purchase->ended;
    _purchase.reset();
    ended.SetResult(result);
    return true;
}

// The platform's store may report payments as soon as the game starts. Before the player is signed in, nobody knows
// what they are for. The search for outstanding purchases finds them later.
void IAPManager::PaymentTransactionSucceeded(const QzPaymentTransaction& payment) {
    _failures.RemovePurchaseFailures(payment.productId);
    if (!_isSignedIn) return;
    if (payment.pending) {
        _pending.TryAdd(payment.productId, GenericIdOf(payment.productId));
        End(payment.productId, PaymentResult::Pending);
        return;
    }
    _pending.Remove(payment.productId);
    ForgetTask(OnPaid(payment));
}

void IAPManager::PaymentTransactionFailed(const QzPaymentTransaction& payment) {
    QzLogger::LogWarning(LogChannel, "PaymentTransactionFailed");
    _failures.AddPurchaseFailure(payment.productId, payment.canceled, _clock->Elapsed());
}

// The reservation stays while the payment may still succeed: without it nobody would know what was bought.
Task<> IAPManager::OnFailed(DeferredPurchaseFailures::Failure failure) {
    _pending.Remove(failure.productId);
    _memory.MarkAsFailed(failure.productId);
    co_await Unreserve(failure.productId, failure.canceled);
    End(failure.productId, failure.canceled ? PaymentResult::Canceled : PaymentResult::Failed);
}

// The store may report a payment again while it is being verified, or long after the player got what it was for.
Task<> IAPManager::OnPaid(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    if (_lastUnreserve) co_await _lastUnreserve.End(); // it may be for this product, and wait for other commands
    if (_verifying.Contains(product)) co_return;
    if (HasBroughtAll(payment)) co_return _store->CompletePaymentTransaction(payment);
    _payments[product] = payment;
    if (!Records().HasIAPReservation(product) && !Records().HasVerifiedTransaction(product))
        co_await ReserveAgain(product);
    const bool isVerified = co_await Verify(payment);
    if (!End(product, isVerified ? PaymentResult::Paid : PaymentResult::Failed) && isVerified)
        _actions->TryTriggerAction("late_purchase");
}

bool IAPManager::HasBroughtAll(const QzPaymentTransaction& payment) const {
    return Records().HasUsedReceipt(payment.transactionId) && !Records().HasVerifiedTransaction(payment.productId);
}

static bool IsRefusal(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const SoftServerFirstFailureException&) {
        return true;
    } catch (...) {
        return false;
    }
}

// Only a refusal by the server ends the purchase. If the server doesn't answer, the next start asks again.
Task<bool> IAPManager::Verify(QzPaymentTransaction payment) {
    const std::string& product = payment.productId;
    const IAPReservation* reservation = Records().GetReservationInfo(product);
    if (!reservation || IsOfAnother(product) || !_verifying.Add(product)) co_return false;
    const auto verify = New<VerifyReceiptCmd>();
    verify->BundleId = _config->GetValue<std::string>("bundleIdentifier");
    verify->TransactionId = std::to_string(reservation->TransactionId);
    verify->ProviderTransactionId = payment.transactionId;
    verify->IAP = product;
    verify->Store = StoreName();
    verify->Receipt = payment.receipt;
    const Task<bool> verified = _commands->CheckAndDispatchAsync(verify);
    co_await verified.End();
    _verifying.Remove(product);
    if (verified.HasSucceeded() && verified.Result()) co_return true;
    QzLogger::LogError(LogChannel, "IAPManager.OnVerifyReceipt - failed - exception: {0} task.Result: False",
                       verified.HasFailed() ? MessageOf(verified.Failure()) : "NULL");
    if (verified.HasFailed() && IsRefusal(verified.Failure())) {
        co_await Unreserve(product, false);
        _memory.Forget(product);
    }
    co_return false;
}

// The store forgets a payment before the game does, because a payment that only the store knows counts as one that the
// player got nothing for.
Task<bool> IAPManager::Acknowledge(PaymentUse use) {
    const IAPVerifiedTransaction* verified = Records().GetVerifiedTransaction(use.ProductId);
    if (!verified) {
        QzLogger::LogError(LogChannel, "IAPManager.AcknowledgeTransaction - No transactions to verify");
        co_return false;
    }
    const std::string receipt = verified->StoreTransactionId();
    if (verified->CurrentStep != PurchaseStep::Acknowledge) {
        const float dollars = verified->Price.ToFloat();
        const auto acknowledge = New<AcknowledgePurchaseCmd>();
        acknowledge->ProductId = use.ProductId;
        acknowledge->Store = StoreName();
        acknowledge->AlmostOutOfChips = use.AlmostOutOfChips;
        acknowledge->AdditionalIapBIData = Telemetry(RequestFor(use.ProductId));
        if (!co_await Execute(acknowledge)) co_return false; // the next start continues
        _actions->TryTriggerAction("iap_complete", dollars);
    }
    const QzPaymentTransaction* payment = _payments.Find(use.ProductId);
    if (!payment && !_hasLooked) co_return false; // the store has yet to say whether it has the payment
    // The player may have paid for the same product on two devices, and gets something for each payment.
    const bool isPaidHere = payment && (receipt.empty() || receipt == payment->transactionId);
    if (isPaidHere) {
        _store->CompletePaymentTransaction(*payment);
        _payments.Remove(use.ProductId);
    }
    const auto remove = New<IAPRemoveVerifiedTransactionCmd>();
    remove->IAP = use.ProductId;
    remove->PurchaseSuccessful = true;
    remove->IsExcludeFromAverage = use.IsRollingOffer;
    if (!co_await Execute(remove)) co_return false;
    if (isPaidHere)
        _memory.Forget(use.ProductId);
    else if (_payments.Contains(use.ProductId))
        co_await ReserveAgain(use.ProductId);
    co_return true;
}

void IAPManager::Update(float) {
    _isSignedIn = _isSignedIn || (_player->Sim() && _commands->CanExecuteCommand(*New<FlushReserveIAPCmd>()));
    if (!_isSignedIn) return;
    for (const auto& failure : _failures.TakeDue(_clock->Elapsed())) ForgetTask(OnFailed(failure));
    if (!_isProductsRequestComplete || std::exchange(_isLooking, true)) return;
    KeepNewProducts();
    ForgetTask(FindOutstandingPurchases());
}

void InstallPurchases(Container& services, const PurchaseHost& host) {
    if (services.Resolve<Config::QzConfig>()->GetValueAsBuildConfig("qzpurchase")->IsEmpty()) return;
    services.AddSingle<IAPManager>([host](Container& c) { return New<IAPManager>(c, host); });
    services.AddSingle<IIAPManager>([](Container& c) -> Ref<IIAPManager> { return c.Resolve<IAPManager>(); });
    services.AddSingle<IInAppPurchases>([](Container& c) -> Ref<IInAppPurchases> { return c.Resolve<IAPManager>(); });
}

} // namespace Brackwen::Client
