#pragma once
// The store's data provider. It shows the tabs, and handles the purchase of their items.
//
//     const auto intent = New<StoreIntent>();
//     intent->StoreFrontRef = storefront;                                          // StoreFrontTab selects a tab
//     panels->ActivatePanel("StoreDialog", UILayerId::LocalPopupLayer3, {{&TypeOf<StoreDataProvider>(), intent}});
//
// The store's buttons send "purchase" with an item, or "confirm_restock_store" with a tab. Tab buttons send
// "show_store_category" with the tab's name to "StoreData". Items with a bonus first open a dialog, and
// "confirm_purchase" buys them there. Other features open the store through IStore (features/lobby/LobbyServices.h).
#include "features/MetaDataProvider.h"
#include "features/store/ShopPurchase.h"
#include "features/store/StoreCategoryModel.h"
#include "game/store/ShopCommands.h"
#include "screens/navigation/Intents.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

class InventoryBasedHUDResourceSet;

struct StoreIntent final : IntentRecord {
    ProtoRef<ProtoShopStorefront> StoreFrontRef;
    ProtoRef<ProtoShopStorefront::ProtoCategory> StoreFrontTab; // the tab to open; empty: the first
};

UILayerId StoreLayer(const BrackwenStackPanelManager& panels); // returns a layer above all open pages

class StoreDataModel final : public NamedModelCollection {
public:
    StoreDataModel(const StoreServices& services, const StoreIntent& intent);
    static void Describe(DescriptionOf<StoreDataModel>& type);

    void ShowCategory(const std::string& categoryName); // only hides the current tab if there is no such tab
    Ref<StoreCategoryModel> ShowingCategory() const { return FindCategory(_showingCategory); }
    void Refill(); // call this after the items have changed; the same tab stays open
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<ArrayModel> StoreCategories;
    Ref<StoreCategoryShopItemModel> ShopItemToConfirm; // the item that the player is viewing or buying
    Ref<ResourceModel> CostToRestock;
    Own<StringModel> CostToRestockString;

private:
    Ref<StoreCategoryModel> FindCategory(const std::string& name) const;
    void Fill();

    const StoreServices _services;
    const ProtoRef<ProtoShopStorefront> _storefront;
    std::string _showingCategory;
};

class StoreDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<StoreDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a StoreIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<StoreDataModel> StoreData;
    Ref<TimerModel> StoreRefreshDayTimer, StoreRefreshWeekTimer, StoreRefreshBiWeekTimer, StoreRefreshMonthTimer;
    Own<BoolModel> IsShowingStoreInfo, IsProcessingPurchase;

private:
    using Item = Ref<StoreCategoryShopItemModel>;

    void ListenToActions();
    void ListenToEvents();
    void ShowRefreshTimes();
    void ShowNewStock();
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void OnPurchased(const PurchaseShopItemCompletedEvent& event);
    std::string SourceOfPurchase() const;

    // Defined in StorePurchases.cpp.
    void OnPurchase(const Item& item);
    void OnSeeMore(const Item& item);
    void OnPurchaseFromSeeMore();
    void OpenConfirmation();
    void OpenPreview();
    bool IsDialogOpen() const { return _store->Panels().IsPanelActive(_dialogId); }
    void OnDeclined();
    void OnConfirmPurchase();
    void ContinueConfirmPurchase();
    Task<> CompletePurchase();
    void RememberOrder(const Task<>& order) const;
    Task<> WaitForEarlierOrder();
    Task<> DeliverPaidItems();
    void CloseConfirmPurchase(const ShopReceipt& receipt);
    void OnOpenReward(const Value& receipt);
    void OnConfirmRestock(const Ref<StoreCategoryModel>& category);
    Task<> Restock(ProtoRef<ProtoShopStockProvider> provider);
    void ShowMessage(const std::string& title, const std::string& message,
                     std::vector<GenericMessageBoxOption> options = {}) const;

    std::optional<StoreServices> _store;
    int32_t _dialogId = BrackwenStackPanelManager::cNotOpened;
    bool _isConfirming = false;                     // true until the purchase ends; prevents a duplicate purchase
    Ref<InventoryBasedHUDResourceSet> _resourceSet; // the resources that the purchased item may contain
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
