#include "features/services/purchases/IAPManager.h"

#include "core/logging/QzLogger.h"
#include "engine/device/KeptFiles.h"
#include "game/EventDomains.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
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
        QzLogger::LogError(LogChannel, "No IAP found in protodata.");
    } else if (providers->GetValueAsDictionary<JsonValue>(_providerName)) {
        _askedProducts = FindProducts();
    } else {
        return QzLogger::LogError(LogChannel, "No QzPurchase provider for specific platform");
    }
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [this](const AppStateChangedEvent& event) {
        if (event.StateChange == AppStateChange::Unpaused) _failures.ResetPurchaseFailureTimers(_clock->Elapsed());
    });
    _services.Lock()->Resolve<DeferredClient::IFrameUpdateRegistry>()->RegisterForUpdate(RefTo(this));
    _store->Initialize(_askedProducts, RefTo(this));
}

// Returns the products from an earlier session's content, or those that were installed with the game if there are none.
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

void IAPManager::SaveNewProducts() const {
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

// Includes payments whose receipts the server hasn't confirmed, because the player is still waiting for their items.
int32_t IAPManager::PendingCount(const std::string& iapList) const {
    return static_cast<int32_t>(std::ranges::count_if(_payments, [&](const QzPaymentTransaction& payment) {
        return (payment.pending || NeedsVerification(payment)) && IAPListNameOf(payment.productId) == iapList;
    }));
}

// Includes pending payments whose purchase was given up on another device, because they may still succeed. Excludes
// payments whose receipt was refused. They no longer have a reservation, and the player may pay again.
int32_t IAPManager::AwaitedCount(const std::string& storeItem) const {
    return static_cast<int32_t>(std::ranges::count_if(_payments, [&](const QzPaymentTransaction& payment) {
        const IAPReservation* reservation = Records().GetReservationInfo(payment.productId);
        return BelongsToPlayer(payment) &&
               (reservation ? reservation->StoreItem == storeItem
                            : payment.pending && Records().HasGivenUp(payment.productId, storeItem));
    }));
}

std::string IAPManager::IAPListNameOf(const std::string& productId) const {
    std::string name = productId;
    for (const Ref<ProtoIAPList>& list : AllIAPLists(*_content))
        if (list->Sells(productId)) name = list->Name(); // if several lists sell the product, the last one is used
    return name;
}

// Returns a product without a purchase in progress, or "". If an earlier payment for the product succeeds late, it
// delivers the item that the product was last used for. The order of preference is therefore: products that were never
// used, those last used for this item, for another item, by another player, and those that the store doesn't know.
std::string IAPManager::GetAvailableIAPFromList(const std::string& iapList, const std::string& storeItem) const {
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
    const auto isFree = [this](const std::string& product) {
        return !HasPayment(product) && !Records().HasVerifiedTransaction(product) && !_memory.IsUnderWay(product);
    };
    const auto risk = [&](const std::string& product) { // the risk that a late payment delivers the wrong item, or none
        const IAPReservation* reservation = Records().GetReservationInfo(product);
        const std::string* item = reservation ? &reservation->StoreItem : Records().GetGivenUpItem(product);
        const bool isUnknown = PriceOf(product).empty(); // the store may not know products from a new patch
        return 6 * isUnknown + 3 * WasRequestedByAnotherPlayer(product) + (!item ? 0 : *item == storeItem ? 1 : 2);
    };
    std::vector<std::string> products = *sold;
    std::erase_if(products, std::not_fn(isFree));
    const auto best = std::ranges::min_element(products, {}, risk);
    return best == products.end() ? "" : *best;
}

// Returns false if the command is refused or throws. The player sees no error, because the purchase continues later.
Task<bool> IAPManager::Execute(Ref<ISimCommand> command) {
    const Task<bool> executed = _commands->CheckAndDispatchAsync(command);
    co_await executed.End();
    if (executed.HasSucceeded() && executed.Result()) co_return true;
    QzLogger::LogError(LogChannel, "{0} - failed - exception: {1}", command.AsObject()->GetType().Name(),
                       executed.HasFailed() ? MessageOf(executed.Failure()) : "NULL");
    co_return false;
}

static Dictionary<std::string, std::string> Telemetry(const PaymentRequest* request) {
    return request ? Dictionary<std::string, std::string>{{"source", request->Source}}
                   : Dictionary<std::string, std::string>();
}

Task<bool> IAPManager::Reserve(std::string productId, PaymentRequest request, bool isPaidLate) {
    const auto reserve = New<ReserveIAPCmd>();
    reserve->IAP = productId;
    reserve->StoreItem = request.StoreItem;
    reserve->OfferName = request.OfferName;
    reserve->IsPaidLate = isPaidLate;
    reserve->AdditionalIapBIData = Telemetry(&request);
    return Execute(reserve);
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
    return Execute(unreserve);
}

// The player's records still remember the item afterwards, because the payment may succeed late.
Task<> IAPManager::GiveUpUnlessPaid(std::string productId, bool canceled) {
    const auto isForProduct = [&](const auto& payment) {
        return payment.productId == productId && BelongsToPlayer(payment);
    };
    if (std::ranges::none_of(_payments, isForProduct)) co_await Unreserve(productId, canceled);
    _memory.SetUnderWay(productId, false);
    ForgetTask(ProcessPayments()); // the payment may have arrived in the meantime
}

void IAPManager::ReportAttempt(const std::string& productId) const {
    for (const Ref<ProtoIAPList>& list : AllIAPLists(*_content))
        if (list->Sells(productId))
            return _services.Lock()->Resolve<QzHexabondManager>()->TrackPurchaseAttempt(
                productId, _config->GetValue<std::string>("bundleIdentifier"), "USD", DollarsOf(list->Price));
}

std::string IAPManager::ChooseProduct(const PaymentRequest& request) const {
    const std::string product = GetAvailableIAPFromList(request.IAPList, request.StoreItem);
    if (product.empty())
        QzLogger::LogError(LogChannel, "No available IAPs found for IAPList {0}", request.IAPList);
    else if (PriceOf(product).empty())
        QzLogger::LogError(
            LogChannel, "Available IAP: {0} is not a valid real product in the OS store. Aborting purchase.", product);
    else if (!_store->CanStartPaymentTransaction(product))
        QzLogger::LogError(LogChannel, "Unable to make IAP purchases at this time");
    else
        return product;
    return {};
}

Task<PaymentResult> IAPManager::Pay(PaymentRequest request) {
    if (_purchase || !_player->Sim()) co_return PaymentResult::Failed;
    const std::string product = ChooseProduct(request);
    if (product.empty()) co_return PaymentResult::Failed;
    const Task<PaymentResult> ended = _purchase.emplace(Purchase{product, request.StoreItem, {}}).ended.GetTask();
    ReportAttempt(product);
    co_await Unreserve(product, false);
    // The server must know the item before the player pays, in case the game is closed during the payment. The request
    // is saved on this device before the upload. Otherwise, another player might use the same product here.
    const bool isReserved = co_await Reserve(product, request, false);
    if (isReserved) _memory.Keep(product, {request, QzID()});
    const Task<> upload = isReserved ? _batch->FlushPendingBatchAsync() : CompletedTask();
    // The upload has a time limit, because the player can't do anything else until it ends.
    co_await WithTimeout(*_clock, upload, TimeSpan::FromMinutes(1), [] {});
    const bool isUploaded = isReserved && upload.HasSucceeded(), isCutOff = !upload.HasEnded();
    // If an earlier payment for the same item has arrived, it is used for this purchase. Otherwise, the player doesn't
    // have to wait until all payments are processed, because that may take long.
    const auto isForSameItem = [&](const QzPaymentTransaction& payment) {
        const IAPReservation* reserved = Records().GetReservationInfo(payment.productId);
        return reserved ? reserved->StoreItem == request.StoreItem
                        : Records().HasGivenUp(payment.productId, request.StoreItem);
    };
    if (!isCutOff && (HasPayment(product) || std::ranges::any_of(_payments, isForSameItem)))
        co_await ProcessPayments().End();
    const IAPReservation* reservation = Records().GetReservationInfo(product);
    if (isUploaded && reservation && !ended.HasEnded() && !HasPayment(product)) {
        const JsonObject payload{{"qzid", std::to_string(QzID())},
                                 {"store_item", request.StoreItem},
                                 {"pid", std::to_string(reservation->TransactionId)}};
        _memory.SetUnderWay(product, true);
        _failures.RemovePurchaseFailures(product); // drops the failures of an earlier purchase
        _store->StartPaymentTransaction(product, JsonValue(payload).ToJson());
    } else {
        co_await GiveUpUnlessPaid(product, false);
        if (!ended.HasEnded()) EndPurchase(product, isCutOff ? PaymentResult::CutOff : PaymentResult::Failed);
    }
    co_return co_await ended;
}

void IAPManager::EndPurchase(const std::string& productId, PaymentResult result) {
    if (IsBuying(productId)) std::exchange(_purchase, std::nullopt)->ended.SetResult(result);
}

void IAPManager::PaymentTransactionSucceeded(const QzPaymentTransaction& payment) {
    if (_player->Sim() && NeedsVerification(payment))
        _failures.RemovePurchaseFailures(payment.productId);
    else if (IsBuying(payment.productId)) // some stores report an earlier payment instead of selling the product again
        _failures.AddPurchaseFailure(payment.productId, false, _clock->Elapsed());
    AddOrUpdatePayment(payment);
    ForgetTask(ProcessPayments());
}

void IAPManager::PaymentTransactionFailed(const QzPaymentTransaction& payment) {
    QzLogger::LogWarning(LogChannel, "PaymentTransactionFailed");
    _failures.AddPurchaseFailure(payment.productId, payment.canceled, _clock->Elapsed());
}

Task<> IAPManager::OnFailed(DeferredPurchaseFailures::Failure failure) {
    std::erase_if(_payments, [&](const QzPaymentTransaction& payment) {
        return payment.pending && payment.productId == failure.productId;
    });
    co_await GiveUpUnlessPaid(failure.productId, failure.canceled);
    EndPurchase(failure.productId, failure.canceled ? PaymentResult::Canceled : PaymentResult::Failed);
}

Task<bool> IAPManager::Acknowledge(PaymentUse use) {
    const IAPVerifiedTransaction* verified = Records().GetVerifiedTransaction(use.ProductId);
    if (!verified) {
        QzLogger::LogError(LogChannel, "IAPManager.AcknowledgeTransaction - No transactions to verify");
        co_return false;
    }
    if (verified->CurrentStep != PurchaseStep::Acknowledge) {
        const float dollars = verified->Price.ToFloat();
        const auto acknowledge = New<AcknowledgePurchaseCmd>();
        acknowledge->ProductId = use.ProductId;
        acknowledge->Store = StoreName();
        acknowledge->AlmostOutOfChips = use.AlmostOutOfChips;
        acknowledge->AdditionalIapBIData = Telemetry(RequestFor(use.ProductId));
        if (!co_await Execute(acknowledge)) co_return false; // retried at the next start of the game
        _actions->TryTriggerAction("iap_complete", dollars);
    }
    const auto remove = New<IAPRemoveVerifiedTransactionCmd>();
    remove->IAP = use.ProductId;
    remove->PurchaseSuccessful = true;
    remove->IsExcludeFromAverage = use.IsRollingOffer;
    if (!co_await Execute(remove)) co_return false;
    _memory.SetUnderWay(use.ProductId, false);
    ForgetTask(ProcessPayments()); // completes the payment in the store
    co_return true;
}

void IAPManager::Update(float) {
    if (!_isSignedIn) {
        _isSignedIn = _player->Sim() && _commands->CanExecuteCommand(*New<FlushReserveIAPCmd>());
        if (!_isSignedIn) return;
        SaveNewProducts(); // save them now, because the store may never respond
        _subscriber.SubscribeGlobal(_player->Sim()->EventDispatcher(),
                                    [this](const DCC::Shared::DCCUpdateLocalEvent&) { SaveNewProducts(); });
    }
    const TimeSpan now = _clock->Elapsed();
    for (const auto& failure : _failures.TakeDue(now)) ForgetTask(OnFailed(failure));
    if (!_payments.empty() && now >= _nextTry) {
        _nextTry = now + cTimeBetweenTries;
        ForgetTask(ProcessPayments());
    }
    if (_isProductsRequestComplete && !std::exchange(_hasLookedForPurchases, true))
        ForgetTask(FindOutstandingPurchases());
}

void InstallPurchases(Container& services, const PurchaseHost& host) {
    if (services.Resolve<Config::QzConfig>()->GetValueAsBuildConfig("qzpurchase")->IsEmpty()) return;
    services.AddSingle<IAPManager>([host](Container& c) { return New<IAPManager>(c, host); });
    services.AddSingle<IIAPManager>([](Container& c) -> Ref<IIAPManager> { return c.Resolve<IAPManager>(); });
    services.AddSingle<IInAppPurchases>([](Container& c) -> Ref<IInAppPurchases> { return c.Resolve<IAPManager>(); });
}

} // namespace Brackwen::Client
