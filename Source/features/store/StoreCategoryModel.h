#pragma once
// A tab of the store: its items, and what it costs to restock it.
//
//     const auto tab = New<StoreCategoryModel>(services, category);
//     tab->InitializeOffers(items);
//     tab->Show();                                     // the player sees it now
//     tab->SendImpressionsForShopItems();              // reports what the player saw and bought, for the telemetry
//     tab->Hide();
#include "core/events/Subscriber.h"
#include "features/store/ShopItemModel.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class StoreCategoryModel final : public NamedModelCollection {
public:
    using Category = ProtoShopItem::Category;

    StoreCategoryModel(const StoreServices& services, const Category& category);
    static void Describe(DescriptionOf<StoreCategoryModel>& type);

    const Category& StorefrontCategory() const noexcept { return _category; }
    std::string GetSourcePopupStore() const { return "store." + CategoryName->Value(); }

    void InitializeOffers(std::vector<Ref<ShopItem>> offers);
    void Show();
    void Hide();
    void RefreshRestockCost();
    void PurchaseShopItemCompleted(const std::string& itemId);
    void SendImpressionsForShopItems() const;
    void CountImpressionsAnew(); // called when the player is back; the time before was reported

    Own<StringModel> CategoryName; // its name in the content
    Own<BoolModel> CategoryShown;
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<TemplateModel> StorePrefab, ButtonPrefab;
    Own<BoolModel> HasCustomButton;
    Own<StringModel> FTUETargetID;
    Own<StringModel> LockedString; // shown if the tab has no items
    Own<BoolModel> HasLockedString;

    // Each item is in the first list, and in the one for its period, except for banner offers, which have a list of
    // their own.
    Own<ArrayModel> _shopOffers, _bannerShopOffers;
    Own<ArrayModel> _dailyShopOffers, _weeklyShopOffers, _biweeklyShopOffers, _monthlyShopOffers, _infiniteShopOffers;
    Own<BoolModel> hasDailyDeals, hasWeeklyDeals, hasBiWeeklyDeals, hasMonthlyDeals;
    Own<BoolModel> IsPrizeEvent;

    Own<BoolModel> CanRestock; // the player can restock the tab for CostToRestock
    Ref<ResourceModel> CostToRestock;
    Own<StringModel> CostToRestockString;

    Own<BoolModel> _daubHintActive, _autoDaubActive; // powerups that run for the player
    Ref<TimerModel> _daubHintsTime, _autoDaubTime;

private:
    void OnRefresh();
    void UpdateGlobalPowerups();
    void ShowPowerup(int32_t id, BoolModel& isActive, TimerModel& time) const;

    const StoreServices _services;
    const Category _category;
    DateTime _categoryShownTime;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
