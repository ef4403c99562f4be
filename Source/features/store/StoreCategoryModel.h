#pragma once
// A tab of the store, with its items and the cost of restocking them.
//
//     const auto tab = New<StoreCategoryModel>(services, category);
//     tab->InitializeOffers(items);
//     tab->Show();                                     // call this when the tab becomes visible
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
    void ResetImpressions(); // called when the player returns to the game; earlier impressions were already reported

    Own<StringModel> CategoryName; // the tab's name in the content
    Own<BoolModel> CategoryShown;
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<TemplateModel> StorePrefab, ButtonPrefab;
    Own<BoolModel> HasCustomButton;
    Own<StringModel> FTUETargetID;
    Own<StringModel> LockedString; // shown if the tab has no items
    Own<BoolModel> HasLockedString;

    // Banner offers are only in _bannerShopOffers. All other items are in _shopOffers, and also in the list for their
    // restock interval.
    Own<ArrayModel> _shopOffers, _bannerShopOffers;
    Own<ArrayModel> _dailyShopOffers, _weeklyShopOffers, _biweeklyShopOffers, _monthlyShopOffers, _infiniteShopOffers;
    Own<BoolModel> hasDailyDeals, hasWeeklyDeals, hasBiWeeklyDeals, hasMonthlyDeals;
    Own<BoolModel> IsPrizeEvent;

    Own<BoolModel> CanRestock; // the player can restock the tab for CostToRestock
    Ref<ResourceModel> CostToRestock;
    Own<StringModel> CostToRestockString;

    Own<BoolModel> _daubHintActive, _autoDaubActive; // whether these powerups are active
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
