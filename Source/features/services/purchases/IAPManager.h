#pragma once
// Sells items for real money. It connects the platform's store, which takes the money, the game's server, which checks
// the receipts, and the pages on which players buy. This is the promise:
//
// - Each payment that the store reports as made brings its player one item, exactly once, no matter when and on which
//   device it comes in. Until then, the store keeps it.
// - Nobody gets what another player has paid for, and nothing comes without a receipt that the server has seen.
// - Pay() always ends, because the store always reports a result (QzPurchase.h). The product can be bought again once
//   the payment has failed, or the player has got the item.
// - Some stores don't say which player has paid. Their payments wait for a player who has begun to buy the product and
//   hasn't got it yet. If several have, the game's service decides by the receipt (server/HOSTING.md).
// - If a player starts several purchases with the same product, and their payments succeed late, each of these payments
//   may bring the item of the last purchase.
//
// The store knows which payments were made. The player's records know which item each payment is for, even after the
// purchase was given up (IAPPersistence.h). The device remembers who began to pay (PaymentMemory.h). BringForward()
// looks at all three and takes the next steps, so code that reacts to an event only has to call it.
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
    struct Purchase { // a purchase that the player waits for
        std::string productId, storeItem;
        TaskCompletionSource<PaymentResult> ended;
    };

    std::vector<std::string> FindProducts() const;
    void KeepNewProducts() const;
    std::string GenericIdOf(const std::string& productId) const;
    std::string GetAvailableIAPFromList(const std::string& iapList, const std::string& storeItem) const;
    std::string ChooseProduct(const PaymentRequest& request) const; // empty if the player can't pay now
    std::string StoreName() const { return _providerName == "default" ? "debug" : _providerName; }
    const IAPPersistence& Records() const { return *_player->Sim()->IAPPersistence(); }
    int64_t QzID() const;
    void ReportAttempt(const std::string& productId) const; // to the service that links accounts

    Task<bool> Execute(Ref<ISimCommand> command);
    Task<bool> Reserve(std::string productId, PaymentRequest request, bool isPaidLate);
    Task<bool> Unreserve(std::string productId, bool canceled);
    Task<> GiveUpUnlessPaid(std::string productId, bool canceled);
    bool IsBuying(const std::string& productId) const { return _purchase && _purchase->productId == productId; }
    void End(const std::string& productId, PaymentResult result); // does nothing unless the player is buying it
    Task<> OnFailed(DeferredPurchaseFailures::Failure failure);

    // Payments that the store has reported (OutstandingPurchases.cpp).
    void Note(const QzPaymentTransaction& payment);
    Task<> FindOutstandingPurchases();
    Task<> BringForward();
    Task<> BringAllForward();
    Task<> TakeNextStep(QzPaymentTransaction payment);
    Task<bool> ReserveAgain(std::string productId);
    Task<> Verify(QzPaymentTransaction payment);
    bool HasPayment(const std::string& productId) const;
    bool IsOwn(const QzPaymentTransaction& payment) const;
    bool IsVerified(const QzPaymentTransaction& payment) const;
    bool NeedsVerification(const QzPaymentTransaction& payment) const { return IsOwn(payment) && !IsVerified(payment); }
    bool IsOthers(const std::string& productId) const; // another player was the last to begin buying it on this device
    // The last request for the product on this device; null if another player made it, or nobody.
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
    std::vector<std::string> _askedProducts; // products that the store was asked for at the start

    std::optional<Purchase> _purchase;
    // Payments that the store has reported and the game hasn't completed, including pending ones.
    std::vector<QzPaymentTransaction> _payments;
    DeferredPurchaseFailures _failures;
    PaymentMemory _memory;
    Task<> _work;             // of BringForward
    bool _looksAgain = false; // whether BringForward has to go through all payments again
    TimeSpan _nextTry;        // when to check receipts again that the server couldn't check
    Subscriber _subscriber;
};

// Does nothing if the configuration names no store: it may be that of a test server, which confirms any payment.
void InstallPurchases(Container& services, const PurchaseHost& host);

} // namespace Brackwen::Client
