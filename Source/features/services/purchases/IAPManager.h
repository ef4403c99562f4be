#pragma once
// Sells items for real money. It connects the platform's store, which takes the money, the game's server, which checks
// the receipt, and the pages on which the player buys. Nothing that was paid for is ever lost: the store keeps each
// payment until the game completes it, and the player's records say how far it has come (IAPPersistence.h). The next
// start continues from there, whatever the player has begun on other devices since then.
//
//     InstallPurchases(services, {New<PhoneStore>(), files, playerFolder});      // adds IInAppPurchases, IIAPManager
//
// The configuration names the store: {"qzpurchase": {"force_provider": "google", "providers": {"google": {}}}}. If it
// names none, nothing is sold for money.
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "features/services/purchases/DeferredPurchaseFailures.h"
#include "features/services/purchases/PaymentMemory.h"
#include "features/services/purchases/QzPurchase.h"
#include "features/store/InAppPurchases.h"
#include "game/MetaSimulation.h"
#include "runtime/collections/HashSet.h"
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

    IAPManager(Container& services, PurchaseHost host);

    void InitializeQzPurchase() override;
    bool ProductsRequestComplete() const override { return _isProductsRequestComplete; }

    std::string ProviderName() const override { return _providerName; }
    std::string PriceOf(const std::string& productId) const override;
    int32_t PendingCount(const std::string& iapList) const override;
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
    struct Purchase { // a purchase that the player waits for
        std::string productId;
        TaskCompletionSource<PaymentResult> ended;
    };

    std::vector<std::string> FindProducts() const;
    void KeepNewProducts() const;
    std::string GenericIdOf(const std::string& productId) const;
    bool MayBePaid(const std::string& productId) const;
    bool IsOfAnother(const std::string& productId) const;
    std::string GetAvailableIAPFromList(const std::string& iapList) const;
    std::string StoreName() const { return _providerName == "default" ? "debug" : _providerName; }
    const IAPPersistence& Records() const { return *_player->Sim()->IAPPersistence(); }
    int64_t QzID() const;

    Task<bool> Execute(Ref<ISimCommand> command);
    Task<bool> IsUploaded(); // whether the server knows all that was done; waits for a minute at most
    void ReportAttempt(const std::string& productId) const; // to the service that links accounts
    Task<bool> Reserve(std::string productId, PaymentRequest request);
    Task<bool> ReserveAtServer(std::string productId, PaymentRequest request);
    Task<bool> Unreserve(std::string productId, bool canceled);
    Task<bool> ReserveAgain(std::string productId);
    Task<bool> Verify(QzPaymentTransaction payment);
    bool End(const std::string& productId, PaymentResult result);
    Task<> OnPaid(QzPaymentTransaction payment);
    Task<> OnFailed(DeferredPurchaseFailures::Failure failure);

    const PaymentRequest* RequestFor(const std::string& productId) const;
    bool HasBroughtAll(const QzPaymentTransaction& payment) const; // whether the player has got everything for it
    // Purchases of earlier sessions: OutstandingPurchases.cpp.
    bool CanBeVerified(const std::string& productId) const;
    Task<> FindOutstandingPurchases();
    std::vector<std::string> UnpaidProducts(const std::vector<QzPaymentTransaction>& paid) const;
    Task<> GiveUp(std::string productId);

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
    bool _isSignedIn = false;                // there is a player, who can act
    std::vector<std::string> _askedProducts; // products that the store was asked for at the start

    std::optional<Purchase> _purchase;
    int32_t _purchaseCount = 0; // purchases that the player began
    DeferredPurchaseFailures _failures;
    PaymentMemory _memory;
    Dictionary<std::string, std::string> _pending;           // by product: the list that it belongs to
    Dictionary<std::string, QzPaymentTransaction> _payments; // by product: what the store keeps until it is completed
    HashSet<std::string> _verifying;
    Task<bool> _lastUnreserve;

    bool _isLooking = false, _hasLooked = false; // looking for what the store kept from earlier sessions
    Subscriber _subscriber;
};

// Does nothing if the configuration names no store: a server that tests against another one would confirm any payment
// that it is told about.
void InstallPurchases(Container& services, const PurchaseHost& host);

} // namespace Brackwen::Client
