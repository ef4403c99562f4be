#include "features/store/StoreCategoryModel.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/store/Shop.h"
#include "game/store/ShopCommands.h"
#include "game/telemetry/StoreTelemetry.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(StoreCategoryModel, NamedModelCollection, CategoryName, CategoryShown, StringFields, ImageFields,
               StorePrefab, ButtonPrefab, HasCustomButton, FTUETargetID, LockedString, HasLockedString, _shopOffers,
               _bannerShopOffers, _dailyShopOffers, _weeklyShopOffers, _biweeklyShopOffers, _monthlyShopOffers,
               _infiniteShopOffers, hasDailyDeals, hasWeeklyDeals, hasBiWeeklyDeals, hasMonthlyDeals, IsPrizeEvent,
               CanRestock, CostToRestock, CostToRestockString, _daubHintActive, _autoDaubActive, _daubHintsTime,
               _autoDaubTime)

StoreCategoryModel::StoreCategoryModel(const StoreServices& services, const Category& category)
    : CategoryName(category->CategoryId()), StorePrefab(category->TabPrefab), ButtonPrefab(category->TabButtonPrefab),
      HasCustomButton(!category->TabButtonPrefab.empty()), FTUETargetID(category->FTUETargetID),
      LockedString(Translated(category->LockedString)), CostToRestock(New<ResourceModel>(services.Owner())),
      _daubHintsTime(New<TimerModel>(services.Time)), _autoDaubTime(New<TimerModel>(services.Time)),
      _services(services), _category(category), _categoryShownTime(services.Clock->UtcNow()) {
    for (const auto& [key, text] : category->Strings)
        StringFields->Add(key, New<StringModel>(TextOf(text->Evaluate())));
    for (const auto& [key, image] : category->Images) ImageFields->Add(key, New<SpriteModel>(image));
    RefreshRestockCost();
    UpdateGlobalPowerups();
}

void StoreCategoryModel::InitializeOffers(std::vector<Ref<ShopItem>> offers) {
    std::ranges::stable_sort(offers, [](const Ref<ShopItem>& a, const Ref<ShopItem>& b) {
        return std::pair(a->Proto()->DisplayOrder, a->IAPPrice()) > std::pair(b->Proto()->DisplayOrder, b->IAPPrice());
    });
    for (const Ref<ShopItem>& offer : offers) {
        if (!_services.IsSoldHere(*offer)) {
            if (_services.Money)
                QzLogger::LogWarning("StoreDataProvider",
                                     "Item hidden because {0} isn't a valid IAP in platform's store",
                                     offer->IAPProductName());
            continue;
        }
        const auto model = New<StoreCategoryShopItemModel>(_services, offer);
        model->ShowStock();
        const auto& proto = offer->Proto();
        if (proto->IsEvent && !proto->Storefronts.IsEmpty() && !IsPrizeEvent->Value()) {
            const auto& [storefront, category] = *proto->Storefronts.begin();
            IsPrizeEvent->Set(category->CategoryId() == "prizes");
        }
        if (proto->IsTacticalBannerOffer) {
            _bannerShopOffers->Add(model);
            continue;
        }
        _shopOffers->Add(model);
        switch (offer->GetItemInterval()) {
        case StockInterval::Daily: _dailyShopOffers->Add(model); break;
        case StockInterval::Weekly: _weeklyShopOffers->Add(model); break;
        case StockInterval::BiWeekly: _biweeklyShopOffers->Add(model); break;
        case StockInterval::Monthly: _monthlyShopOffers->Add(model); break;
        case StockInterval::Never: _infiniteShopOffers->Add(model); break;
        }
    }
    hasDailyDeals->Set(_dailyShopOffers->Count() > 0);
    hasWeeklyDeals->Set(_weeklyShopOffers->Count() > 0);
    hasBiWeeklyDeals->Set(_biweeklyShopOffers->Count() > 0);
    hasMonthlyDeals->Set(_monthlyShopOffers->Count() > 0);
    HasLockedString->Set(_shopOffers->Count() == 0 && !LockedString->Value().empty());
}

void StoreCategoryModel::Show() {
    if (CategoryShown->Value()) return;
    _categoryShownTime = _services.Clock->UtcNow();
    CategoryShown->Set(true);
    _actions.On(_services.Actions, "refresh_store_category", this, &StoreCategoryModel::OnRefresh);
    if (!_category->ShowGlobalPowerups) return;
    const auto update = [this](const auto&) { UpdateGlobalPowerups(); };
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [update](const GlobalPowerupActivatedEvent& event) { update(event); });
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [update](const GlobalPowerupDeactivatedEvent& event) { update(event); });
}

void StoreCategoryModel::Hide() {
    CategoryShown->Set(false);
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void StoreCategoryModel::OnRefresh() {
    _services.Commands->Dispatch(New<RestockShopStockCmd>(_category->ProtoStockProviderToRefresh));
}

void StoreCategoryModel::UpdateGlobalPowerups() {
    if (!_category->ShowGlobalPowerups) return;
    ShowPowerup(ProtoIDGen::Of("global_powerups.auto_daub"), *_autoDaubActive, *_autoDaubTime);
    ShowPowerup(ProtoIDGen::Of("global_powerups.daub_hints"), *_daubHintActive, *_daubHintsTime);
}

void StoreCategoryModel::ShowPowerup(int32_t id, BoolModel& isActive, TimerModel& time) const {
    const auto powerup = _services.Player->ProtoResolver()->GetOrDefaultByID<ProtoGlobalPowerup>(id);
    const auto left = powerup ? _services.Player->GlobalPowerups()->RemainingPowerupTime(powerup) : SimTimeSpan();
    isActive.Set(left > SimTimeSpan());
    time.Set(_services.CountdownStart(), (_services.Player->Now() + left).ToDateTime());
}

// Whether the player has bought anything from the stock. Otherwise, restocking would mostly bring back the same items.
static bool HasSoldItems(const ShopStockProvider& stock) {
    return std::ranges::any_of(stock.ActiveStock(), [&](const Ref<ProtoShopItem>& item) {
        return stock.DetermineRemainingAllowanceFor(item) != stock.DetermineTotalAllowanceFor(item);
    });
}

void StoreCategoryModel::RefreshRestockCost() {
    CostToRestock->Set({}, 0);
    CostToRestockString->Set(_services.Text(HardCodedProtoIDs::Strings::Free));
    const auto provider = _services.Shop()->GetStockProviderFromProto(_category->ProtoStockProviderToRefresh);
    CanRestock->Set(provider && provider->CanManuallyRestock() && HasSoldItems(*provider));
    const auto proto = provider ? provider->Proto() : nullptr;
    if (!proto || !proto->Restock || !proto->Restock->Costs) return;
    const std::string price =
        ShowCosts(proto->Restock->Costs->GetCosts(New<ShopStockProviderContext>(*provider)), *CostToRestock);
    if (!price.empty()) CostToRestockString->Set(price);
}

static Ref<StoreCategoryShopItemModel> FindItem(const ArrayModel& items, const std::string& id) {
    for (const Ref<ModelBase>& each : items)
        if (const auto item = each.Cast<StoreCategoryShopItemModel>(); item->Id() == id) return item;
    return nullptr;
}

void StoreCategoryModel::PurchaseShopItemCompleted(const std::string& itemId) {
    RefreshRestockCost();
    const auto listed = FindItem(*_shopOffers, itemId);
    const auto bought = listed ? listed : FindItem(*_bannerShopOffers, itemId);
    if (!bought) return;
    ++bought->NumPurchasesFromImpression;
    bought->Set(bought->Item());
    bought->ShowStock();
}

void StoreCategoryModel::ResetImpressions() {
    _categoryShownTime = _services.Clock->UtcNow();
    for (const ArrayModel* list : {_shopOffers.Get(), _bannerShopOffers.Get()})
        for (const Ref<ModelBase>& each : *list)
            each.Cast<StoreCategoryShopItemModel>()->NumPurchasesFromImpression = 0;
}

void StoreCategoryModel::SendImpressionsForShopItems() const {
    for (const ArrayModel* list : {_shopOffers.Get(), _bannerShopOffers.Get()})
        for (const Ref<ModelBase>& each : *list) {
            const auto item = each.Cast<StoreCategoryShopItemModel>();
            StoreTelemetry::ReportStoreItem(*_services.Player,
                                            {.Item = item->Item(),
                                             .PanelId = CategoryName->Value(),
                                             .ViewTime = _services.Clock->UtcNow() - _categoryShownTime,
                                             .PurchasedQty = item->NumPurchasesFromImpression,
                                             .Source = GetSourcePopupStore()});
        }
}

} // namespace Brackwen::Client
