#pragma once
// An item that the shop sells or gives away.
//
//     "shop_items": {"chips_small": {
//         "shop_panel_prefab": "'ChipPanel'", "strings": {"title": "^{LootSelectAll('{{0:N0}} chips', 'stamina')}^"},
//         "storefronts": {"shop_storefronts.main": "shop_storefronts.main.tabs.chips"},
//         "loot": {"roll_strategy": "SelectAll", "table_entries": [{"loot_type": "resource", …}]},
//         "iap_product": "iap_lists.chips_small"}}                      // or "costs"; free if it has neither
//
// The item's expressions are evaluated in the context of a ShopItem (ShopItem.h).
#include "game/ProtoRequirement.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoCosts.h"
#include "game/store/ProtoIAPList.h"
#include "game/store/ProtoShopStorefront.h"

namespace Brackwen::Sim::Store {
class ShopItem;
}

namespace Brackwen::Sim::Proto {

class ProtoTacticalOffer;

enum class ShopItemType : int32_t { Normal, StoreBonus };
void Describe(DescriptionOf<ShopItemType>& type);

class ProtoShopItem final : public ProtoObject {
public:
    using Context = Store::ShopItem;
    template<class T> using Expression = Ref<Express::CompiledExpression<Context, T>>;
    using Category = Ref<ProtoShopStorefront::ProtoCategory>;

    static void Describe(DescriptionOf<ProtoShopItem>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    const std::string& UniqueID() const noexcept { return ProtoPath(); }   // used in commands and purchases
    Category CategoryOn(const Ref<ProtoShopStorefront>& storefront) const; // null if the item isn't sold there
    // Returns the source to which economy modifiers assign the item's loot: "store_bonus" or "offers".
    const char* EconSource() const;

    float UsdIAPPrice() const; // returns 0 and logs an error if the item isn't sold for money

    // Loot. Each purchase rolls PotentialRolls times for BonusLoot.
    Ref<LootTable<Context>> Loot, BonusLoot; // BonusLoot may be null
    int32_t PotentialRolls = 0;
    FixedPointNumber ChancePerRoll; // in percent

    Ref<ProtoCosts<Context>> Costs;
    ProtoRef<ProtoIAPList> IAPProduct;
    Ref<ProtoRequirement<Context>> VisibilityRequirements,
        PurchaseRequirements; // always met if null

    // Presentation in the store.
    Dictionary<ProtoRef<ProtoShopStorefront>, ProtoRef<ProtoShopStorefront::ProtoCategory>> Storefronts;
    Expression<std::string> ShopPanelPrefabExp, PreviewPrefabExp;
    Expression<int32_t> ShopSortPriorityExp;
    Dictionary<std::string, Ref<InterpolatedLocStringOf<Context>>> StringMap;
    Dictionary<std::string, Expression<std::string>> ImageMap;
    Array<ProtoRef<ProtoShopItem>> Suppress; // items that are hidden while this item is shown
    int32_t DisplayOrder = 0;
    std::string SFXClaimEvent;
    bool IsTacticalBannerOffer = false, HasBonus = false, IsEvent = false, IsGoldenPass = false;
    ProtoRef<ProtoTacticalOffer> OfferProto; // the store shows this offer's remaining time
    Proto::ShopItemType ShopItemType = Proto::ShopItemType::Normal;
};

} // namespace Brackwen::Sim::Proto
