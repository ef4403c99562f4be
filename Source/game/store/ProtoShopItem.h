#pragma once
// Something that the shop sells, or gives away.
//
//     "shop_items": {"chips_small": {
//         "shop_panel_prefab": "'ChipPanel'", "strings": {"title": "^{LootSelectAll('{{0:N0}} chips', 'stamina')}^"},
//         "storefronts": {"shop_storefronts.main": "shop_storefronts.main.tabs.chips"},
//         "loot": {"roll_strategy": "SelectAll", "table_entries": [{"loot_type": "resource", …}]},
//         "iap_product": "iap_lists.chips_small"}}                      // or "costs", or neither: then it is free
//
// Its expressions see the ShopItem of the player's shop (ShopItem.h).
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

    const std::string& UniqueID() const noexcept { return ProtoPath(); }   // identifies it in commands and purchases
    Category CategoryOn(const Ref<ProtoShopStorefront>& storefront) const; // null if it isn't sold there
    // The source of the item's loot in the economy modifiers: "store_bonus" or "offers".
    const char* EconSource() const;

    float UsdIAPPrice() const; // 0, with an error in the log, for one that isn't sold for money

    // Loot. Each purchase rolls PotentialRolls times for the bonus.
    Ref<LootTable<Context>> Loot, BonusLoot; // BonusLoot may be null
    int32_t PotentialRolls = 0;
    FixedPointNumber ChancePerRoll; // out of 100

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
    Array<ProtoRef<ProtoShopItem>> Suppress; // items that aren't shown if this one is
    int32_t DisplayOrder = 0;
    std::string SFXClaimEvent;
    bool IsTacticalBannerOffer = false, HasBonus = false, IsEvent = false, IsGoldenPass = false;
    ProtoRef<ProtoTacticalOffer> OfferProto; // the store shows the time that is left of this offer
    Proto::ShopItemType ShopItemType = Proto::ShopItemType::Normal;
};

} // namespace Brackwen::Sim::Proto
