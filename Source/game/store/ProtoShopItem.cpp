#include "game/store/ProtoShopItem.h"

#include "game/offers/ProtoTacticalOffer.h"
#include "game/store/EconModifiers.h"
#include "game/store/ShopItem.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(ShopItemType, Normal, StoreBonus)

void ProtoShopItem::Describe(DescriptionOf<ProtoShopItem>& type) {
    ProtoDescription b(type);
    b.Category("shop_items");
    KEY(ShopPanelPrefabExp, "shop_panel_prefab");
    KEY(PreviewPrefabExp, "preview_prefab");
    KEY(ShopSortPriorityExp, "shop_sort_priority");
    KEY(Loot, "loot").Required("Must define a 'loot' table").Validated();
    KEY(BonusLoot, "bonus_loot").Validated();
    KEY(Costs, "costs").Validated();
    KEY(VisibilityRequirements, "visibility").Validated();
    KEY(IAPProduct, "iap_product").Resolved();
    KEY(DisplayOrder, "display_order");
    KEY(PotentialRolls, "potential_rolls");
    KEY(ChancePerRoll, "chance_per_roll");
    KEY(Suppress, "suppress").Resolved();
    KEY(IsTacticalBannerOffer, "is_tactical_banner_offer");
    KEY(HasBonus, "has_bonus");
    KEY(IsEvent, "is_event");
    KEY(IsGoldenPass, "is_golden_pass");
    KEY(SFXClaimEvent, "sfx_claim");
    KEY(OfferProto, "offer_proto");
    KEY(PurchaseRequirements, "purchase_requirements").Validated();
    KEY(ShopItemType, "shopitem_type");
    KEY(StringMap, "strings");
    KEY(ImageMap, "images");
    KEY(Storefronts, "storefronts");
}

void ProtoShopItem::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Storefronts.Count() > 0 && !ShopPanelPrefabExp)
        services.RecordError("Shop items that appear on a storefront must define a 'shop_panel_prefab' expression");
    for (const auto& [storefront, category] : Storefronts) {
        services.RequireReference(storefront);
        services.RequireReference(category);
    }
    if (IAPProduct.HasValue() && Costs) services.RecordError("'iap_product' must not have a cost");
}

ProtoShopItem::Category ProtoShopItem::CategoryOn(const Ref<ProtoShopStorefront>& storefront) const {
    const ProtoRef<ProtoShopStorefront::ProtoCategory>* category = Storefronts.Find(storefront);
    return category ? category->Proto() : nullptr;
}

const char* ProtoShopItem::EconSource() const {
    return ShopItemType == Proto::ShopItemType::StoreBonus ? EconSource::STORE_BONUS : EconSource::OFFERS;
}

} // namespace Brackwen::Sim::Proto
