#include "features/store/ShopItemModel.h"

#include "features/ContentFields.h"
#include "features/rewards/CombinedLoot.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/loyalty/ProtoVIP.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/store/Shop.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using Sim::PotentialLoot;

QZ_SCREEN_DATA(StoreCategoryShopItemModel, NamedModelCollection, _shopItems, _shopItemsCombine, _bonusShopItems,
               IsSingleItem, IsMultiItem, IsMultiItemBonus, IsTwoItemBonus, IsThreeItemBonus, IsSomeItemBonus,
               PotentialRolls, ChancePerRoll, GlowVFXScaleRatio, IsIAP, IsFree, ShowClaimLabel, IsSoldHere, IAPCost,
               CostString, Cost, VipPoints, FinishedLoadingIAPProduct, MeetsPurchaseRequirements,
               PurchaseRequirementsDescription, IsSoldOut, hasLimit, hasSuppress, IsBackTomorrow, limit, maxLimit,
               _refreshTimer, HasTimer, StringFields, ImageFields, ShopPanelPrefab, HasBonus, IsEvent, HasBadge,
               BonusLootDescription, PrizeText, UpToText, Index, IsItemLocked, IsItemDisabled)

StoreCategoryShopItemModel::StoreCategoryShopItemModel(const StoreServices& services, const Ref<ShopItem>& item)
    : Cost(New<ResourceModel>(services.Owner())), _refreshTimer(New<TimerModel>(services.Time)), _services(services) {
    Set(item);
}

void StoreCategoryShopItemModel::Set(const Ref<ShopItem>& item) {
    _shopItem = item;
    ShowPrice();
    ShowLoot();
    ShowContent();
    ShowOffer();
}

// A price in real money takes precedence over other costs, as it does in the purchase itself.
void StoreCategoryShopItemModel::ShowPrice() {
    const bool hasCosts = _shopItem && _shopItem->Proto()->Costs;
    std::string price =
        ShowCosts(hasCosts ? _shopItem->Proto()->Costs->GetCosts(_shopItem) : std::vector<SpendableAndAmount>(), *Cost);
    const bool isLoading = _services.Money && !_services.Money->ProductsRequestComplete();
    FinishedLoadingIAPProduct->Set(!isLoading);
    const bool isForMoney = _shopItem && !_shopItem->IAPProductName().empty();
    IsSoldHere->Set(!isForMoney || _services.IsSoldHere(*_shopItem));
    if (isForMoney) {
        price = IsSoldHere->Value() ? _services.MoneyPriceOf(*_shopItem) : _services.Text(Strings::NotSoldHere);
        if (isLoading || price == "$0.00") price = _services.Text(Strings::Updating); // the price isn't loaded yet
        const auto vip = _services.Resolver->GetOrDefaultByID<ProtoVIP>(Belwick);
        VipPoints->Set(vip ? FixedPointNumber::CeilToInt(_shopItem->IAPPrice()) * vip->PointsPerIAPPurchase : 0);
    }
    const bool isFree = price.empty();
    if (isFree) price = _services.Text(Strings::Free);
    IsFree->Set(isFree);
    ShowClaimLabel->Set(isFree);
    IsIAP->Set(isFree || isForMoney);
    IAPCost->Set(isFree || isForMoney ? price : "");
    CostString->Set(price);
}

void StoreCategoryShopItemModel::AddLoot(ArrayModel& list, const std::vector<PotentialLoot>& loot,
                                         const LootDisplay& display) {
    const int32_t total = PotentialLootItemData::TotalWeight(loot);
    for (const PotentialLoot& each : loot) {
        LootDisplay itemDisplay = display;
        itemDisplay.DropChance = PotentialLootItemData::GetDropChance(each.Weight, total);
        itemDisplay.Offered = WeakTo(this);
        list.Add(New<PotentialLootItemData>(_services.Actions, list.Count(), each, itemDisplay));
        if (each.lootType != LootType::Resource) continue;
        const auto resource = _services.Content<ProtoResource>(each.ProtoID);
        if (!resource->IsMaterial && !resource->Hide) _potentialResourceIds.push_back(each.ProtoID);
    }
}

void StoreCategoryShopItemModel::ShowLoot() {
    for (ArrayModel* list : {_shopItems.Get(), _shopItemsCombine.Get(), _bonusShopItems.Get()}) list->Clear();
    _potentialResourceIds.clear();
    if (!_shopItem) return;
    const std::vector<PotentialLoot> loot = _shopItem->GetPotentialLoot(), bonus = _shopItem->GetBonusPotentialLoot();
    LootDisplay display{.ShowClaimLabel = IsFree->Value(),
                        .FromStore = _shopItem->PreviewPrefab() == "StorePurchaseConfirmationDialogPrize",
                        .HidesUncertainAmount = true,
                        .NamesTitle = true};
    AddLoot(*_shopItems, loot, display);

    std::vector<PotentialLootCombine> combined = CombineLoot(loot, _services);
    const auto diamonds = std::ranges::find(combined, Resources::Diamonds, &PotentialLootCombine::ProtoID);
    if (diamonds != combined.end()) std::rotate(combined.begin(), diamonds, diamonds + 1);
    for (const auto& reward : combined) _shopItemsCombine->Add(New<PotentialLootItemData>(_services.Actions, reward));

    ShowLootLayout(*this, _shopItems->Count(), static_cast<int32_t>(bonus.size()), _shopItemsCombine->Count());
    display.ParentID = 1;
    display.NamesTitle = false;
    AddLoot(*_bonusShopItems, bonus, display);
    const float glow = 2.0f / static_cast<float>(std::max(1, _shopItemsCombine->Count()));
    GlowVFXScaleRatio->Set(glow, glow, glow);
}

void StoreCategoryShopItemModel::ShowContent() {
    if (!_shopItem) {
        StringFields->Clear();
        ImageFields->Clear();
        return;
    }
    const ProtoShopItem& proto = *_shopItem->Proto();
    ShowFields(proto.StringMap, *StringFields, [&](const std::string& key) { return _shopItem->GetString(key); });
    ShowFields(proto.ImageMap, *ImageFields, [&](const std::string& key) { return _shopItem->GetImage(key); });
    const auto badge = StringFields->TryGetValue("badge_amount");
    HasBadge->Set(badge && !badge->Value().empty());
    HasBonus->Set(proto.HasBonus);
    IsEvent->Set(proto.IsEvent);
    ShopPanelPrefab->Set(_shopItem->ShopPanelPrefab());
    PotentialRolls->Set(std::to_string(proto.PotentialRolls));
    ChancePerRoll->Set(proto.ChancePerRoll.ToString());
    BonusLootDescription->Set(_services.Text(Strings::PrizeBoxDesc));
    PrizeText->Set(_services.Text(Strings::BonusPrizeText));
    UpToText->Set(_services.Text(Strings::UpToText));
    MeetsPurchaseRequirements->Set(_shopItem->MeetsPurchasingRequirements());
    PurchaseRequirementsDescription->Set(_shopItem->PurchaseRequirementsDescription());
}

void StoreCategoryShopItemModel::ShowOffer() {
    const auto proto = _shopItem ? _shopItem->Proto()->OfferProto.Proto() : nullptr;
    const auto offer = proto ? _services.Player->TacticalOfferManager()->GetTacticalOffer(proto) : nullptr;
    HasTimer->Set(static_cast<bool>(offer));
    if (offer) _refreshTimer->Set(_services.CountdownStart(), offer->EndTime);
}

void StoreCategoryShopItemModel::ShowStock() {
    const ShopStockQuantity left = _shopItem->DeterminePurchasableQuantity(),
                            max = _shopItem->DetermineTotalAllowance();
    IsSoldOut->Set(Sim::Store::Shop::IsItemSoldOut(_shopItem));
    hasLimit->Set(!left.IsInfinite());
    hasSuppress->Set(!_shopItem->Proto()->Suppress.empty());
    // Offers aren't restocked, but the store has another free one each day.
    const bool isGiftOfTheDay = HasTimer->Value() && IsFree->Value();
    IsBackTomorrow->Set(isGiftOfTheDay || _shopItem->GetItemInterval() == StockInterval::Daily);
    limit->Set(left.IsInfinite() ? 0 : left.Amount());
    maxLimit->Set(max.IsInfinite() ? 0 : max.Amount());
}

} // namespace Brackwen::Client
