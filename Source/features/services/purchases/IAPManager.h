#pragma once
// Sells items for real money. IAPManager connects the platform's store, the game's server, and the screens on which
// players buy. The store takes the money, and the server checks the receipts. Guarantees and limits:
//
// - Each successful payment delivers exactly one item to the player who paid, no matter when and on which device the
//   payment arrives. The store keeps the payment until then.
// - No player receives an item that another player has paid for, or whose receipt the server hasn't confirmed.
// - Pay() always ends, because the store always reports a result (QzPurchase.h). The product can be bought again once
//   the payment has failed or the player has received the item.
// - Some stores don't report which player has paid. Their payments are assigned to a player who began to buy the
//   product and hasn't received it yet. If there are several such players, the game's service decides by the receipt
//   (server/HOSTING.md).
// - If a player starts several purchases with the same product, and their payments succeed late, each of these payments
//   may deliver the item of the last purchase.
//
// The store knows which payments were made. The player's records know the item of each payment, even after the purchase
// was given up (IAPPersistence.h). The device remembers which player began to pay (PaymentMemory.h). ProcessPayments()
// checks all three and takes the next steps, so event handlers only have to call it.
//
//     InstallPurchases(services, {New<PhoneStore>(), files, playerFolder});      // adds IInAppPurchases, IIAPManager
//
// The configuration names the store: {"qzpurchase": {"force_provider": "google", "providers": {"google": {}}}}. If it
// names no store, nothing is sold for real money.
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "features/services/purchases/DeferredPurchaseFailures.h"
#include "features/services/purchases/PaymentMemory.h"
#include "features/services/purchases/QzPurchase.h"
#include "features/store/InAppPurchases.h"
#include "game/MetaSimulation.h"
#include "screens/assets/StreamingAssets.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "session/LoginServices.h"
#include "session/commands/CommandBatch.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

struct PurchaseHost {
    Ref<QzPurchase> Store;
    StreamingAssets InstalledFiles;
    std::string PlayerFolder;
};

class IAPManager final : public Object,
                         public IIAPManager,
                         public IInAppPurchases,
                         public IPaymentListener,
                         public DeferredClient::IPerFrameUpdate {
public:
    static constexpr const char *LogChannel = "IAPManager", *IAP_LIST_JSON_FILE = "iap_lists.json";
    static constexpr TimeSpan cTimeBetweenTries = TimeSpan::FromMinutes(5);

    IAPManager(Container& services, PurchaseHost host);

    void InitializeQzPurchase() override;
    bool ProductsRequestComplete() const override { return _isProductsRequestComplete; }

    std::string ProviderName() const override { return _providerName; }
    std::string PriceOf(const std::string& productId) const override;
    int32_t PendingCount(const std::string& iapList) const override;
    int32_t AwaitedCount(const std::string& storeItem) const override;
    Task<PaymentResult> Pay(PaymentRequest request) override;
    bool IsPaying() const override { return _purchase.has_value(); }
    Task<bool> Acknowledge(PaymentUse use) override;
    bool HasFoundOutstandingPurchase() const override;
    Task<> ContinueOutstandingPurchases() override;

    void ProductsRequestCompleted() override;
    void PaymentTransactionSucceeded(const QzPaymentTransaction& payment) override;
    void PaymentTransactionFailed(const QzPaymentTransaction& payment) override;

    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    struct Purchase { // the purchase that the player is waiting for
        std::string productId, storeItem;
        TaskCompletionSource<PaymentResult> ended;
    };

    std::vector<std::string> FindProducts() const;
    void SaveNewProducts() const;
    std::string IAPListNameOf(const std::string& productId) const;
    std::string GetAvailableIAPFromList(const std::string& iapList, const std::string& storeItem) const;
    std::string ChooseProduct(const PaymentRequest& request) const; // returns "" if the player can't pay now
    std::string StoreName() const { return _providerName == "default" ? "debug" : _providerName; }
    const IAPPersistence& Records() const { return *_player->Sim()->IAPPersistence(); }
    int64_t QzID() const;
    void ReportAttempt(const std::string& productId) const; // to the account-linking service

    Task<bool> Execute(Ref<ISimCommand> command);
    Task<bool> Reserve(std::string productId, PaymentRequest request, bool isPaidLate);
    Task<bool> Unreserve(std::string productId, bool canceled);
    Task<> GiveUpUnlessPaid(std::string productId, bool canceled);
    bool IsBuying(const std::string& productId) const { return _purchase && _purchase->productId == productId; }
    // Does nothing unless the player is buying the product.
    void EndPurchase(const std::string& productId, PaymentResult result);
    Task<> OnFailed(DeferredPurchaseFailures::Failure failure);

    // Functions that process the payments reported by the store (OutstandingPurchases.cpp).
    void AddOrUpdatePayment(const QzPaymentTransaction& payment);
    Task<> FindOutstandingPurchases();
    Task<> ProcessPayments();
    Task<> ProcessAllPayments();
    Task<> TakeNextStep(QzPaymentTransaction payment);
    Task<bool> ReserveAgain(std::string productId);
    Task<> Verify(QzPaymentTransaction payment);
    bool HasPayment(const std::string& productId) const;
    bool BelongsToPlayer(const QzPaymentTransaction& payment) const;
    bool IsVerified(const QzPaymentTransaction& payment) const;
    bool NeedsVerification(const QzPaymentTransaction& payment) const {
        return BelongsToPlayer(payment) && !IsVerified(payment);
    }
    // Whether another player made the last request for the product on this device.
    bool WasRequestedByAnotherPlayer(const std::string& productId) const;
    // Returns the last request for the product on this device, or null if there is none or another player made it.
    const PaymentRequest* RequestFor(const std::string& productId) const;

    const PurchaseHost _host;
    const Ref<QzPurchase> _store;
    const Ref<Config::QzConfig> _config;
    const Ref<IProtoResolver> _content;
    const Ref<IClock> _clock;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<DeferredClient::CommandDispatcher> _commands;
    const Ref<CommandBatch> _batch;
    const Ref<UIActionRegistry> _actions;
    const WeakRef<Container> _services;
    const std::string _providerName;

    bool _isInitialized = false, _isProductsRequestComplete = false;
    // Whether the player is signed in and can send commands, and whether FindOutstandingPurchases has begun.
    bool _isSignedIn = false, _hasLookedForPurchases = false;
    std::vector<std::string> _askedProducts; // the products that were requested from the store during startup

    std::optional<Purchase> _purchase;
    // Payments that the store has reported and the game hasn't completed, including pending ones.
    std::vector<QzPaymentTransaction> _payments;
    DeferredPurchaseFailures _failures;
    PaymentMemory _memory;
    Task<> _processing;           // the latest run of ProcessAllPayments()
    bool _mustCheckAgain = false; // whether ProcessAllPayments() has to check all payments again
    TimeSpan _nextTry;            // when to retry the receipts that the server couldn't check
    Subscriber _subscriber;
};

// Does nothing if the configuration names no store. Configurations for test servers don't name one, because these
// servers confirm any payment.
void InstallPurchases(Container& services, const PurchaseHost& host);

} // namespace Brackwen::Client
