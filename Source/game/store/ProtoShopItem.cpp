#include "game/store/ProtoShopItem.h"

#include "content/ProtoParsingServices.h"
#include "core/logging/QzLogger.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "game/resources/ProtoResource.h"
#include "game/store/EconModifiers.h"
#include "game/store/ShopItem.h"

#include <regex>

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(ShopItemType, Normal, StoreBonus)

void ProtoShopItem::Describe(DescriptionOf<ProtoShopItem>& type) {
    using Self = ProtoShopItem;
    ProtoDescription b(type);
    b.Category("shop_items");
    QZ_KEY(ShopPanelPrefabExp, "shop_panel_prefab");
    QZ_KEY(PreviewPrefabExp, "preview_prefab");
    QZ_KEY(ShopSortPriorityExp, "shop_sort_priority");
    QZ_KEY(Loot, "loot").Validated();
    QZ_KEY(BonusLoot, "bonus_loot").Validated();
    QZ_KEY(Costs, "costs").Validated();
    QZ_KEY(VisibilityRequirements, "visibility").Validated();
    QZ_KEY(IAPProduct, "iap_product").Resolved();
    QZ_KEY(DisplayOrder, "display_order");
    QZ_KEY(PotentialRolls, "potential_rolls");
    QZ_KEY(ChancePerRoll, "chance_per_roll");
    QZ_KEY(Suppress, "suppress").Resolved();
    QZ_KEY(IsTacticalBannerOffer, "is_tactical_banner_offer");
    QZ_KEY(HasBonus, "has_bonus");
    QZ_KEY(IsEvent, "is_event");
    QZ_KEY(IsGoldenPass, "is_golden_pass");
    QZ_KEY(SFXClaimEvent, "sfx_claim");
    QZ_KEY(OfferProto, "offer_proto");
    QZ_KEY(PurchaseRequirements, "purchase_requirements").Validated();
    QZ_KEY(ShopItemType, "shopitem_type");
    QZ_KEY(StringMap, "strings");
    QZ_KEY(ImageMap, "images");
    QZ_KEY(Storefronts, "storefronts");
    QZ_EACH(QZ_PROPERTY, UsdIAPPrice, UniqueID)
}

// Checks the resource names in strings such as "LootSelectAll('{0:N0} chips', 'stamina')". The shop would show 0 for an
// unknown name.
void ProtoShopItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    static const std::regex cAmount(R"(LootSelectAll\('[^']*', *'(\w+)'\))");
    ProtoObject::InitFromJsonNode(services, json);
    for (const auto& [key, node] : json.GetChild("strings").ChildNodes())
        if (const std::string* text = node.Value().TryAs<std::string>())
            for (std::sregex_iterator amount(text->begin(), text->end(), cAmount), end; amount != end; ++amount)
                services.ReadReference(node.JsonPath(), "resources." + amount->str(1), TypeOf<ProtoResource>());
}

void ProtoShopItem::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (Storefronts.Count() > 0 && !ShopPanelPrefabExp)
        services.RecordError("Shop items that appear on a storefront must define a 'shop_panel_prefab' expression");
    if (!Loot) services.RecordError("Must define a 'loot' table");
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

float ProtoShopItem::UsdIAPPrice() const {
    if (const Ref<ProtoIAPList> product = IAPProduct.Proto()) return product->Price.ToFloat();
    QzLogger::LogError("ProtoShopItem", "Cannot get USD price from data: {0}", ProtoPath());
    return 0;
}

const char* ProtoShopItem::EconSource() const {
    return ShopItemType == Proto::ShopItemType::StoreBonus ? EconSource::STORE_BONUS : EconSource::OFFERS;
}

} // namespace Brackwen::Sim::Proto
