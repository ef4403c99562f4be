#include "game/offers/ProtoTacticalOffer.h"

#include "game/liveevents/Popups.h"
#include "game/offers/TacticalOffer.h"
#include "runtime/collections/HashSet.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

void ProtoTacticalOffer::OfferItem::Describe(DescriptionOf<OfferItem>& type) {
    type.Inside<ProtoTacticalOffer>();
    ProtoDescription b(type);
    QZ_KEY(ShopItem, "shop_item").Required("Shop item entry must specify shop item proto.");
    QZ_KEY(Allowance, "allowance");
}

void ProtoTacticalOffer::Describe(DescriptionOf<ProtoTacticalOffer>& type) {
    using Self = ProtoTacticalOffer;
    ProtoDescription b(type);
    b.Category("tactical_offers");
    QZ_KEY(PopupPrefab, "popup_prefab");
    QZ_KEY(CarouselPrefab, "carousel_prefab");
    QZ_KEY(CarouselRequirement, "carousel_requirement");
    QZ_KEY(RoundelPrefab, "roundel_prefab");
    QZ_KEY(RoundelRequirement, "roundel_requirement");
    QZ_KEY(RoomSelectBannerPrefab, "room_select_banner_prefab");
    QZ_KEY(RoomSelectBannerRequirement, "room_select_banner_requirement");
    QZ_KEY(PreZidorRoundelRequirement, "pre_zidor_roundel_requirement").Validated();
    QZ_KEY(RoomSelectRoundelRequirement, "room_select_roundel_requirement").Validated();
    QZ_KEY(DefaultDuration, "default_duration");
    QZ_KEY(CustomDeepLinkURI, "custom_deep_link_uri");
    QZ_KEY(PopupPriority, "popup_priority");
    QZ_KEY(SharedItemLimit, "shared_item_limit");
    QZ_KEY(AdminDescription, "admin_desc");
    QZ_KEY(Popups, "active_pop_ups").Resolved();
    QZ_KEY(PopupTriggers, "popup_triggers").Validated();
    QZ_KEY(ActivationTriggers, "activation_triggers").Validated();
    QZ_KEY(DeactivationTriggers, "deactivation_triggers").Validated();
    QZ_KEY(IsOneTimeOffer, "one_time_offer");
    QZ_KEY(IsRollingOffer, "rolling_offer");
    QZ_KEY(Hidden, "hidden");
    QZ_KEY(CouponRedemption, "coupon_redemption");
    QZ_KEY(CloseAfterOnePurchase, "close_after_one_purchase");
    QZ_KEY(segmentedId, "segment_id");
    QZ_KEY(OnOpenPurchaseCompletePopupAction, "on_open_purchase_complete_popup_action");
    QZ_KEY(SeasonId, "season_id");
    QZ_KEY(SkinType, "skin_type");
    QZ_KEY(SegmentedName, "segment_name");
    QZ_KEY(PurchaseCompletePopupPrefab, "purchase_complete_popup_prefab");
    QZ_KEY(RollingOfferScrollingEnabled, "rolling_offer_scrolling_enabled");
    QZ_KEY(RollingOfferFirstTimeAnimation, "rolling_offer_first_time_animation");
    QZ_KEY(Items, "items").Validated();
    QZ_KEY(StringFields, "strings");
    QZ_KEY(ImageFields, "images");
    QZ_KEY(ColorFields, "colors");
    QZ_EACH(QZ_PROPERTY, ShopItems)
}

void ProtoTacticalOffer::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (DefaultDuration == TimeSpan())
        services.RecordError("Offers must specify a default duration. For now, if the duration should be indefinite, "
                             "use 9999d.");
    const auto requireAsset = [&](const char* what, const char* folder, const std::string& prefab) {
        const std::string path = folder + prefab;
        if (!prefab.empty() && !services.DoesAssetExist(path))
            services.RecordError(Format("{0} prefab {1} does not exist. If this tactical offer doesn't need one, leave "
                                        "the field empty or remove it entirely.",
                                        what, path));
    };
    requireAsset("Popup", "UI/", PopupPrefab);
    requireAsset("Carousel", "", CarouselPrefab);
    requireAsset("Roundel", "", RoundelPrefab);
    if (Items.empty()) services.RecordError("A tactical offer must have at least one defined item.");
    HashSet<ProtoRef<ProtoShopItem>> known;
    for (const Ref<OfferItem>& item : Items)
        if (item->ShopItem && !known.Add(item->ShopItem))
            services.RecordError("The offer has " + item->ShopItem->ProtoPath() + " twice.");
}

std::vector<ProtoRef<ProtoShopItem>> ProtoTacticalOffer::ShopItems() const {
    std::vector<ProtoRef<ProtoShopItem>> items;
    for (const Ref<OfferItem>& item : Items) items.push_back(item->ShopItem);
    return items;
}

bool ProtoTacticalOffer::Has(const std::string& shopItem) const {
    return std::ranges::any_of(
        Items, [&](const auto& item) { return item->ShopItem && item->ShopItem->ProtoPath() == shopItem; });
}

} // namespace Brackwen::Sim::Proto
