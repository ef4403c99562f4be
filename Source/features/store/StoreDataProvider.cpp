#include "features/store/StoreDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "game/EventDomains.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/stats/ReportStatCmd.h"
#include "game/store/Shop.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

UILayerId StoreLayer(const BrackwenStackPanelManager& panels) {
    return panels.IsPanelActive("LPStore")                    ? UILayerId::LocalPopupLayer5
           : panels.IsPanelActive("PreZidorRoomSelectDialog") ? UILayerId::LocalPopupLayer4
                                                              : UILayerId::LocalPopupLayer3;
}

QZ_SCREEN_DATA(StoreDataModel, NamedModelCollection, StoreCategories, ShopItemToConfirm, CostToRestock,
               CostToRestockString)

StoreDataModel::StoreDataModel(const StoreServices& services, const StoreIntent& intent)
    : ShopItemToConfirm(New<StoreCategoryShopItemModel>(services)), CostToRestock(New<ResourceModel>(services.Owner())),
      _services(services), _storefront(intent.StoreFrontRef),
      _showingCategory(intent.StoreFrontTab ? intent.StoreFrontTab->CategoryId() : "") {
    Fill();
}

Ref<StoreCategoryModel> StoreDataModel::FindCategory(const std::string& name) const {
    for (const Ref<ModelBase>& each : *StoreCategories)
        if (const auto category = each.Cast<StoreCategoryModel>(); category->CategoryName->Value() == name)
            return category;
    return nullptr;
}

void StoreDataModel::Fill() {
    std::vector<std::pair<StoreCategoryModel::Category, std::vector<Ref<ShopItem>>>> tabs;
    for (const Ref<ShopItem>& item : _services.Shop()->GetRelevantItems(_storefront.Proto())) {
        if (item->DetermineStorefrontVisibility(_storefront.Proto()) != StorefrontVisibility::Visible) continue;
        const auto category = item->Proto()->CategoryOn(_storefront.Proto());
        auto tab = std::ranges::find(tabs, category, [](const auto& each) { return each.first; });
        if (tab == tabs.end()) tab = tabs.insert(tab, {category, {}});
        tab->second.push_back(item);
    }
    std::ranges::stable_sort(tabs, {}, [](const auto& tab) { return tab.first->Priority; });

    ArrayModel::Elements models;
    for (const auto& [category, items] : tabs) {
        const auto model = New<StoreCategoryModel>(_services, category);
        model->InitializeOffers(items);
        models.push_back(model);
    }
    StoreCategories->AddRange(models);
    if (models.empty()) return;
    const Ref<StoreCategoryModel> wanted = ShowingCategory();
    const auto shown = wanted ? wanted : models.front().Cast<StoreCategoryModel>();
    _showingCategory = shown->CategoryName->Value();
    shown->Show();
}

void StoreDataModel::Refill() {
    if (const auto shown = ShowingCategory()) shown->Hide();
    StoreCategories->Clear();
    Fill();
}

void StoreDataModel::ShowCategory(const std::string& categoryName) {
    const Ref<StoreCategoryModel> shown = ShowingCategory(), next = FindCategory(categoryName);
    if (next && next == shown && shown->CategoryShown->Value()) return;
    if (shown && shown->CategoryShown->Value()) {
        shown->SendImpressionsForShopItems();
        shown->Hide();
    }
    if (!next) return;
    _showingCategory = categoryName;
    next->Show();
    _services.Actions->TryTriggerAction("show_store_category", categoryName);
}

bool StoreDataModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    const auto name = actionName == "show_store_category" ? ModelParam<StringModel>(params) : nullptr;
    if (!name) return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    ShowCategory(std::string(name->Value()));
    return true;
}

void StoreDataProvider::Describe(DescriptionOf<StoreDataProvider>& type) {
    using Self = StoreDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StoreData, StoreRefreshDayTimer, StoreRefreshWeekTimer, StoreRefreshBiWeekTimer,
            StoreRefreshMonthTimer, IsShowingStoreInfo, IsProcessingPurchase)
}

void StoreDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto store = intent.As<StoreIntent>();
    if (!store) throw ArgumentException("A store opens with a StoreIntent.");
    _store.emplace(*_container.Lock());
    StoreData = New<StoreDataModel>(*_store, *store);
    for (Ref<TimerModel>* timer :
         {&StoreRefreshDayTimer, &StoreRefreshWeekTimer, &StoreRefreshBiWeekTimer, &StoreRefreshMonthTimer})
        *timer = New<TimerModel>(_store->Time);
    ShowRefreshTimes();
}

void StoreDataProvider::ShowRefreshTimes() {
    const auto& calendar = *_store->Player->NewDayEventScheduler();
    const DateTime now = _store->CountdownStart();
    StoreRefreshDayTimer->Set(now, calendar.NextDayTime());
    StoreRefreshWeekTimer->Set(now, calendar.NextWeekTime());
    StoreRefreshBiWeekTimer->Set(now, calendar.NextBiWeekTime());
    StoreRefreshMonthTimer->Set(now, calendar.NextMonthTime());
}

void StoreDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    const Ref<UIActionRegistry>& actions = _store->Actions;
    // When this store returns after another dialog, a second store may be open. Close the second one, because otherwise
    // both would sell the item that the player taps.
    if (_store->Panels().IsPanelActive("StoreDialog")) actions->TryTriggerAction("close_store");
    actions->TryTriggerAction("enter_store_view");
    if (const auto category = StoreData->ShowingCategory())
        actions->TryTriggerAction("show_store_category", std::string(category->CategoryName->Value()));
    ListenToActions();
    ListenToEvents();
    _store->Commands->Dispatch(New<ReportStatCmd>(StatReportedData{.Name = "ltv_store_visits", .Value = 1}));
    ForgetTask(WaitForEarlierOrder());
    ForgetTask(DeliverPaidItems());
}

void StoreDataProvider::OnRemove() {
    // Close the confirmation dialog, even if it hasn't opened yet: its buttons would do nothing without this provider.
    if (_dialogId != BrackwenStackPanelManager::cNotOpened) CloseConfirmPurchase({ShopResult::NotPaid});
    StoreData->ShowCategory(""); // reports the impressions of the last tab
    const Ref<UIActionRegistry>& actions = _store->Actions;
    actions->TryTriggerAction("exit_store_view");
    if (_resourceSet) actions->TryTriggerAction("deactivate_hud_resources", std::exchange(_resourceSet, nullptr));
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void StoreDataProvider::ListenToActions() {
    using Self = StoreDataProvider;
    const Ref<UIActionRegistry>& actions = _store->Actions;
    const auto onItem = [&](const char* action, void (Self::*handler)(const Item&)) {
        _actions.On(actions, action, this, [handler](Self& self, const Value& param) {
            if (const auto item = ModelParam<StoreCategoryShopItemModel>(param)) (self.*handler)(item);
        });
    };
    onItem("purchase", &Self::OnPurchase);
    onItem("see_more", &Self::OnSeeMore);
    _actions.On(actions, "see_more_purchase", this, &Self::OnPurchaseFromSeeMore);
    _actions.On(actions, "confirm_purchase", this, &Self::OnConfirmPurchase);
    _actions.On(actions, "cancel_confirm_purchase", this, [](Self& self) {
        QzLogger::LogNormal("StoreDataProvider", "Cancel Purchase");
        self.CloseConfirmPurchase({ShopResult::NotPaid});
    });
    _actions.On(actions, "show_store_category", this, [](Self& self, const std::string& category) {
        if (!category.empty()) self.StoreData->ShowCategory(category);
    });
    _actions.On(actions, "open_prize_box_reward", this, &Self::OnOpenReward);
    _actions.On(actions, "load_product_complete", this, [](Self& self) { self.StoreData->Refill(); });
    _actions.On(actions, "late_purchase", this, [](Self& self) { ForgetTask(self.DeliverPaidItems()); });
    _actions.On(actions, "show_store_info", this,
                [](Self& self) { self.IsShowingStoreInfo->Set(!self.IsShowingStoreInfo->Value()); });
    _actions.On(actions, "confirm_restock_store", this, [](Self& self, const Value& param) {
        if (const auto category = ModelParam<StoreCategoryModel>(param)) self.OnConfirmRestock(category);
    });
    _actions.On(actions, "restock_store", this, [](Self& self, const StoreCategoryModel::Category& category) {
        if (category) ForgetTask(self.Restock(category->ProtoStockProviderToRefresh));
    });
}

void StoreDataProvider::ListenToEvents() {
    using Self = StoreDataProvider;
    const auto on = [this]<class TEvent>(std::type_identity<TEvent>, void (Self::*handler)()) {
        _subscriber.SubscribeGlobal(_store->Player->EventDispatcher(),
                                    [this, handler](const TEvent&) { (this->*handler)(); });
    };
    on(std::type_identity<NewDayEvent>(), &Self::ShowRefreshTimes);
    on(std::type_identity<NewWeekEvent>(), &Self::ShowRefreshTimes);
    on(std::type_identity<NewBiWeekEvent>(), &Self::ShowRefreshTimes);
    on(std::type_identity<NewMonthEvent>(), &Self::ShowRefreshTimes);
    on(std::type_identity<ShopStockRestocked>(), &Self::ShowNewStock);
    on(std::type_identity<TacticalOfferActivatedEvent>(), &Self::ShowNewStock);
    on(std::type_identity<TacticalOfferDeactivatedEvent>(), &Self::ShowNewStock);
    on(std::type_identity<DCC::Shared::DCCUpdateLocalEvent>(), &Self::ShowNewStock); // patches may change prices, too
    _subscriber.SubscribeGlobal(_store->Player->EventDispatcher(), {this, &Self::OnPurchased});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &Self::OnAppStateChanged});
}

// Doesn't refill the tabs, so that the list of items keeps its scroll position.
void StoreDataProvider::OnAppStateChanged(const AppStateChangedEvent& event) {
    QzLogger::LogNormal("StoreDataProvider", "AppStateChanged: {0}", event.StateChange);
    const auto shown = StoreData->ShowingCategory();
    if (!shown) return;
    if (event.StateChange == AppStateChange::Paused) shown->SendImpressionsForShopItems();
    if (event.StateChange == AppStateChange::Unpaused) shown->ResetImpressions();
}

void StoreDataProvider::ShowNewStock() {
    if (const auto shown = StoreData->ShowingCategory()) shown->SendImpressionsForShopItems();
    StoreData->Refill();
    // A patch may have changed or removed the item that the player is asked to confirm.
    const Ref<ShopItem> asked = StoreData->ShopItemToConfirm->Item();
    if (!asked || IsProcessingPurchase->Value() || !(_isConfirming || IsDialogOpen())) return;
    if (const Ref<ShopItem> item = _store->Shop()->TryGetItemByID(asked->UniqueID()))
        StoreData->ShopItemToConfirm->Set(item);
    else
        CloseConfirmPurchase({ShopResult::NotPaid});
}

// Buying the last piece of an item, or an item that suppresses others, changes which items are for sale.
void StoreDataProvider::OnPurchased(const PurchaseShopItemCompletedEvent& event) {
    if (!event.Item) return;
    if (const auto shown = StoreData->ShowingCategory()) shown->PurchaseShopItemCompleted(event.Item->UniqueID());
    if (event.Item->Proto()->Suppress.empty() && !Sim::Store::Shop::IsItemSoldOut(event.Item)) return;
    ShowNewStock();
}

std::string StoreDataProvider::SourceOfPurchase() const {
    const auto shown = StoreData->ShowingCategory();
    return shown ? shown->GetSourcePopupStore() : "";
}

} // namespace Brackwen::Client
