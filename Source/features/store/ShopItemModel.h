#pragma once
// One item of the shop, as the store and its offers show it: what it costs, what is in it, and whether the player may
// buy it.
//
//     const auto item = New<StoreCategoryShopItemModel>(services, shop->TryGetItemByID("shop_items.chips_small"));
//     item->ShowStock();                          // how often the player may still buy it
//
// Its texts and pictures come from the content: ".StringFields.title". A button sends "purchase" with the model.
#include "features/hud/ResourceModel.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/store/StoreServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class StoreCategoryShopItemModel final : public NamedModelCollection {
public:
    explicit StoreCategoryShopItemModel(const StoreServices& services, const Ref<ShopItem>& item = {});
    static void Describe(DescriptionOf<StoreCategoryShopItemModel>& type);

    const Ref<ShopItem>& Item() const noexcept { return _shopItem; } // may be null: an empty gift
    std::string Id() const { return _shopItem ? _shopItem->UniqueID() : ""; }
    std::string SfxClaimEvent() const { return _shopItem ? _shopItem->Proto()->SFXClaimEvent : ""; }
    const std::vector<int32_t>& PotentialResourceIds() const noexcept { return _potentialResourceIds; }

    void Set(const Ref<ShopItem>& item);
    void ShowStock();

    int32_t NumPurchasesFromImpression = 0; // how often the player bought it while it was visible

    // What is in it: each reward, the combined list (CombinedLoot.h), and possible bonus rewards.
    Own<ArrayModel> _shopItems, _shopItemsCombine, _bonusShopItems; // PotentialLootItemDatas
    Own<BoolModel> IsSingleItem, IsMultiItem, IsMultiItemBonus, IsTwoItemBonus, IsThreeItemBonus, IsSomeItemBonus;
    Own<StringModel> PotentialRolls, ChancePerRoll;
    Own<Vector3Model> GlowVFXScaleRatio;

    // Price.
    Own<BoolModel> IsIAP, IsFree, ShowClaimLabel;
    Own<BoolModel> IsSoldHere; // false: only for money, and the device has no store
    Own<StringModel> IAPCost, CostString;
    Ref<ResourceModel> Cost;
    Own<IntModel> VipPoints;                  // points that the player gets for the money
    Own<BoolModel> FinishedLoadingIAPProduct; // the device's store has sent its prices

    // Whether the player may buy it, and how often.
    Own<BoolModel> MeetsPurchaseRequirements;
    Own<StringModel> PurchaseRequirementsDescription;
    Own<BoolModel> IsSoldOut{true}, hasLimit, hasSuppress;
    Own<IntModel> limit, maxLimit;
    Ref<TimerModel> _refreshTimer; // until its offer ends
    Own<BoolModel> HasTimer;

    // Appearance.
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<TemplateModel> ShopPanelPrefab;
    Own<BoolModel> HasBonus, IsEvent, HasBadge;
    Own<StringModel> BonusLootDescription, PrizeText, UpToText;

    // For rolling offers: the item's index, whether it can't be taken yet, and whether it was taken already.
    Own<IntModel> Index;
    Own<BoolModel> IsItemLocked, IsItemDisabled;

private:
    void ShowPrice();
    void ShowLoot();
    void ShowContent();
    void ShowOffer();
    void AddLoot(ArrayModel& list, const std::vector<Sim::PotentialLoot>& loot, const LootDisplay& display);

    const StoreServices _services;
    Ref<ShopItem> _shopItem;
    std::vector<int32_t> _potentialResourceIds;
};

} // namespace Brackwen::Client
