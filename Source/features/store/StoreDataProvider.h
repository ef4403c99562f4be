#pragma once
// The store: its tabs, and how the player buys the items there.
//
//     const auto intent = New<StoreIntent>();
//     intent->StoreFrontRef = storefront;                                          // StoreFrontTab chooses a tab
//     panels->ActivatePanel("StoreDialog", UILayerId::LocalPopupLayer3, {{&TypeOf<StoreDataProvider>(), intent}});
//
// Its buttons send "purchase" with an item, and "confirm_restock_store" with a tab; a tab's own button sends
// "show_store_category" with its name to "StoreData". Items with a bonus are shown in a dialog first, and bought with
// "confirm_purchase". Other features open the store through IStore (features/lobby/LobbyServices.h).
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
    ProtoRef<ProtoShopStorefront::ProtoCategory> StoreFrontTab; // empty: the one that the store starts with
};

UILayerId StoreLayer(const BrackwenStackPanelManager& panels); // above all open pages

class StoreDataModel final : public NamedModelCollection {
public:
    StoreDataModel(const StoreServices& services, const StoreIntent& intent);
    static void Describe(DescriptionOf<StoreDataModel>& type);

    void ShowCategory(const std::string& categoryName); // hides the current one if there is none of that name
    Ref<StoreCategoryModel> ShowingCategory() const { return FindCategory(_showingCategory); }
    void Refill(); // after the items have changed; the player stays on the same tab
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<ArrayModel> StoreCategories;
    Ref<StoreCategoryShopItemModel> ShopItemToConfirm; // the item that the player looks at, or buys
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
    void Initialize(const Ref<IIntent>& intent) override; // a StoreIntent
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

    // StorePurchases.cpp
    void OnPurchase(const Item& item);
    void OnSeeMore(const Item& item);
    void OnPurchaseFromSeeMore();
    void OpenConfirmation();
    void OpenPreview();
    bool IsDialogOpen() const { return _store->Panels().IsPanelActive(_preview); }
    void OnDeclined();
    void OnConfirmPurchase();
    void ContinueConfirmPurchase();
    Task<> CompletePurchase();
    Task<> DeliverPaidItems();
    void CloseConfirmPurchase(const ShopReceipt& receipt);
    void OnOpenReward(const Value& receipt);
    void OnConfirmRestock(const Ref<StoreCategoryModel>& category);
    Task<> Restock(ProtoRef<ProtoShopStockProvider> provider);
    void Tell(const std::string& title, const std::string& message,
              std::vector<GenericMessageBoxOption> options = {}) const;

    std::optional<StoreServices> _store;
    int32_t _preview = BrackwenStackPanelManager::cNotOpened;
    bool _isConfirming = false;                     // true until the purchase ends, so that it is made only once
    Ref<InventoryBasedHUDResourceSet> _resourceSet; // the resources that the bought item can give
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
