#pragma once
// A shop item as it is shown in the store and in offers: its price, its contents, and whether the player can buy it.
//
//     const auto item = New<StoreCategoryShopItemModel>(services, shop->TryGetItemByID("shop_items.chips_small"));
//     item->ShowStock();                          // shows how often the player can still buy it
//
// Texts and images come from the content: ".StringFields.title". The item's button sends "purchase" with this model.
#include "features/hud/ResourceModel.h"
#include "features/rewards/PotentialLootItemData.h"
#include "features/store/StoreServices.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class StoreCategoryShopItemModel final : public NamedModelCollection {
public:
    explicit StoreCategoryShopItemModel(const StoreServices& services, const Ref<ShopItem>& item = {});
    static void Describe(DescriptionOf<StoreCategoryShopItemModel>& type);

    const Ref<ShopItem>& Item() const noexcept { return _shopItem; } // null if there is none, as for an empty gift
    std::string Id() const { return _shopItem ? _shopItem->UniqueID() : ""; }
    std::string SfxClaimEvent() const { return _shopItem ? _shopItem->Proto()->SFXClaimEvent : ""; }
    const std::vector<int32_t>& PotentialResourceIds() const noexcept { return _potentialResourceIds; }

    void Set(const Ref<ShopItem>& item);
    void ShowStock();

    int32_t NumPurchasesFromImpression = 0; // number of purchases while the item was visible

    // Contents: each reward, the combined list (CombinedLoot.h), and possible bonus rewards.
    Own<ArrayModel> _shopItems, _shopItemsCombine, _bonusShopItems; // PotentialLootItemDatas
    Own<BoolModel> IsSingleItem, IsMultiItem, IsMultiItemBonus, IsTwoItemBonus, IsThreeItemBonus, IsSomeItemBonus;
    Own<StringModel> PotentialRolls, ChancePerRoll;
    Own<Vector3Model> GlowVFXScaleRatio;

    // Price.
    Own<BoolModel> IsIAP, IsFree, ShowClaimLabel;
    Own<BoolModel> IsSoldHere; // false if it costs real money and the device's store doesn't sell it
    Own<StringModel> IAPCost, CostString;
    Ref<ResourceModel> Cost;
    Own<IntModel> VipPoints;                  // VIP points that the payment earns
    Own<BoolModel> FinishedLoadingIAPProduct; // false until the device's store has sent its prices

    // Whether the player can buy the item, and how often.
    Own<BoolModel> MeetsPurchaseRequirements;
    Own<StringModel> PurchaseRequirementsDescription;
    Own<BoolModel> IsSoldOut{true}, hasLimit, hasSuppress;
    Own<BoolModel> IsBackTomorrow; // whether the next day brings new stock
    Own<IntModel> limit, maxLimit;
    Ref<TimerModel> _refreshTimer; // counts down to the end of the item's offer
    Own<BoolModel> HasTimer;

    // Appearance.
    Own<DictionaryModel<StringModel>> StringFields;
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<TemplateModel> ShopPanelPrefab;
    Own<BoolModel> HasBonus, IsEvent, HasBadge;
    Own<StringModel> BonusLootDescription, PrizeText, UpToText;

    // For rolling offers: the item's index, whether it is still locked, and whether it was already taken.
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
