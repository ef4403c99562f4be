#include "features/store/ShopPurchase.h"

#include "core/localization/Translated.h"
#include "core/logging/QzLogger.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "features/rewards/RewardFlights.h"
#include "game/HardCodedStrings.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopCommands.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

static constexpr const char* cLogChannel = "ShopPurchase";

static Task<ShopReceipt> ExecutePurchase(StoreServices services, Ref<PurchaseShopItemCmd> command) {
    ShopReceipt receipt;
    if (co_await DispatchForLoot(services, command, receipt.Loot))
        receipt.Result = ShopResult::Bought;
    else if (services.Commands->CanExecuteCommand(*command)) // the command is allowed, so the server didn't respond
        receipt.Result = ShopResult::NotPaid;
    co_return receipt;
}

Task<ShopReceipt> DeliverPaidItem(StoreServices services, ShopOrder order) {
    const std::string id = order.Item->UniqueID();
    const auto* paid = services.Player->IAPPersistence()->GetUnclaimedTransaction(id);
    if (!paid) {
        QzLogger::LogError(cLogChannel,
                           "IAPSucceededResponseHandler but missing verified transaction for QzPaymentTransaction: {0}",
                           services.ProductOf(*order.Item));
        co_return ShopReceipt{ShopResult::Undelivered};
    }
    const PaymentUse use{paid->IAP, order.AlmostOutOfChips, order.IsRollingOffer};
    const auto command = New<PurchaseShopItemCmd>(id);
    command->TransactionId = paid->TransactionId;
    command->OfferName = paid->OfferName;
    const Task<ShopReceipt> delivery = ExecutePurchase(services, command);
    co_await delivery.End();
    // The command also succeeds if the rewards can't be granted. The transaction then stays at its first step.
    const bool isBought = delivery.HasSucceeded() && delivery.Result().Result == ShopResult::Bought &&
                          services.Player->IAPPersistence()->StepOf(use.ProductId) != 0;
    if (!isBought)
        QzLogger::LogError(cLogChannel, "OnPurchaseShopItem - failed - exception: {0} task.Result: False",
                           delivery.HasFailed() ? MessageOf(delivery.Failure()) : "NULL");
    ShopReceipt receipt = co_await delivery;
    if (!isBought) {
        receipt.Result = ShopResult::Undelivered;
    } else if (services.Money) {
        DeferredClient::ForgetTask(services.Money->Acknowledge(use));
    }
    co_return receipt;
}

namespace {

// Covers the screen while the device's store takes the money and the server checks the receipt.
class PaymentOverlay {
public:
    explicit PaymentOverlay(Ref<UIActionRegistry> actions) : _actions(std::move(actions)) {
        _actions->TryTriggerAction("show_purchase_loading");
    }
    ~PaymentOverlay() { _actions->TryTriggerAction("hide_purchase_loading", true); }
    PaymentOverlay(const PaymentOverlay&) = delete;

private:
    const Ref<UIActionRegistry> _actions;
};

} // namespace

static void ShowMessage(const StoreServices& services, const std::string& title, const std::string& message,
                        std::vector<GenericMessageBoxOption> options,
                        const std::function<void()>& whenClosed = nullptr) {
    services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, title, message, true, StackInsertPosition::Active, std::move(options), "",
        [whenClosed](BrackwenStackedPanel& box) { box.CloseAction = whenClosed; });
}

static void ShowAlreadyBoughtMessage(const StoreServices& services) {
    ShowMessage(services, Translated("PENDING PURCHASE"),
                Translated("You have already bought this. You'll get it as soon as your payment is approved."),
                {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
}

static int32_t AwaitedCount(const StoreServices& services, const ShopItem& item) {
    return services.Money ? services.Money->AwaitedCount(item.UniqueID()) : 0;
}

Task<ShopReceipt> BuyShopItem(StoreServices services, ShopOrder order) {
    const std::string id = order.Item->UniqueID(), iapList = order.Item->IAPProductName();
    if (iapList.empty()) {
        const auto command = New<PurchaseShopItemCmd>(id);
        command->OfferName = order.OfferName;
        co_return co_await ExecutePurchase(services, command);
    }
    if (!services.IsSoldHere(*order.Item)) {
        if (services.Money && services.ProductOf(*order.Item).empty())
            QzLogger::LogError(cLogChannel, "ShopItem: {0} IAP proto does not have a reservation list of products", id);
        co_return ShopReceipt{ShopResult::NotPaid};
    }
    const PaymentOverlay overlay(services.Actions);
    if (services.Player->IAPPersistence()->GetUnclaimedTransaction(id)) // the item was paid for, but not delivered
        co_return co_await DeliverPaidItem(services, order);
    const int32_t awaited = AwaitedCount(services, *order.Item);
    switch (co_await services.Money->Pay({iapList, id, order.OfferName, order.Source})) {
    case PaymentResult::Paid: co_return co_await DeliverPaidItem(services, order);
    case PaymentResult::Pending: co_return ShopReceipt{ShopResult::Pending};
    case PaymentResult::Failed: // perhaps the player has paid, but the server couldn't check the receipt
        if (AwaitedCount(services, *order.Item) > awaited) ShowAlreadyBoughtMessage(services);
        break;
    case PaymentResult::CutOff:
        ShowMessage(services, TextOf(BuiltInLocStrings::NETWORK_ERROR), TextOf(BuiltInLocStrings::UNABLE_TO_CONNECT),
                    {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
        break;
    case PaymentResult::Canceled: break;
    }
    co_return ShopReceipt{ShopResult::NotPaid};
}

static int32_t PendingCount(const StoreServices& services, const ShopItem& item) {
    const std::string iapList = item.IAPProductName();
    return iapList.empty() || !services.Money ? 0 : services.Money->PendingCount(iapList);
}

bool IsAwaitingDelivery(const StoreServices& services, const ShopItem& item) {
    const int32_t awaited = AwaitedCount(services, item);
    return awaited > 0 && item.DeterminePurchasableQuantity() <= ShopStockQuantity(awaited);
}

bool RefuseIfPendingLimitReached(const StoreServices& services, const ShopItem& item) {
    if (IsAwaitingDelivery(services, item)) {
        ShowAlreadyBoughtMessage(services);
        DeferredClient::ForgetTask(services.Money->ContinueOutstandingPurchases()); // the server may respond now
        return true;
    }
    if (PendingCount(services, item) < IInAppPurchases::MAX_PENDING_PURCHASE_COUNT) return false;
    ShowMessage(services, services.Text(Strings::MaxedOut), services.Text(Strings::PendingPurchaseMessage),
                {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
    return true;
}

void AskIfPending(const StoreServices& services, const ShopItem& item, std::function<void()> buy,
                  std::function<void()> decline) {
    if (PendingCount(services, item) == 0) return buy();
    ShowMessage(
        services, Translated("PENDING PURCHASE"),
        Translated("You have a pending purchase on this offer.  Do you want to continue with your purchase?  You may "
                   "purchase an offer up to three times.\n\n Please allow ten minutes from completed purchase for "
                   "receipt of items.  More information on Pending Purchases can be found on our FAQ online."),
        {{.ButtonText = Translated("YES, CONTINUE"),
          .ButtonCallback = std::move(buy),
          .ButtonTransition = GenericMessageBoxOption::Transition::CloseWithoutAnyAction},
         {.ButtonText = Translated("NO, THANKS"), .IsDefaultAction = true}},
        decline); // also called if the player closes the message box without choosing
}

std::vector<Ref<ShopItem>> FindPaidItems(const StoreServices& services) {
    std::vector<Ref<ShopItem>> items;
    for (const auto& [product, paid] : services.Player->IAPPersistence()->GetVerifiedTransactions())
        if (paid.CurrentStep == PurchaseStep::Default)
            if (const Ref<ShopItem> item = services.Shop()->TryGetItemByID(paid.StoreItem)) items.push_back(item);
    return items;
}

Task<> WaitForRoundEnd(StoreServices services, Ref<IDataProvider> page) {
    if (!page->OwningService()) co_await WaitForRoundEnd(services.Owner());
}

} // namespace Brackwen::Client
