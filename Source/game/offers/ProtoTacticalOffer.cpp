#include "game/offers/ProtoTacticalOffer.h"

#include "game/offers/TacticalOffer.h"
#include "runtime/collections/HashSet.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

void ProtoTacticalOffer::OfferItem::Describe(DescriptionOf<OfferItem>& type) {
    type.Inside<ProtoTacticalOffer>();
    ProtoDescription b(type);
    KEY(ShopItem, "shop_item").Required("Shop item entry must specify shop item proto.");
    KEY(Allowance, "allowance");
}

void ProtoTacticalOffer::Describe(DescriptionOf<ProtoTacticalOffer>& type) {
    ProtoDescription b(type);
    b.Category("tactical_offers");
    KEY(PopupPrefab, "popup_prefab");
    KEY(CarouselPrefab, "carousel_prefab");
    KEY(CarouselRequirement, "carousel_requirement");
    KEY(RoundelPrefab, "roundel_prefab");
    KEY(RoundelRequirement, "roundel_requirement");
    KEY(RoomSelectBannerPrefab, "room_select_banner_prefab");
    KEY(RoomSelectBannerRequirement, "room_select_banner_requirement");
    KEY(PreZidorRoundelRequirement, "pre_zidor_roundel_requirement").Validated();
    KEY(RoomSelectRoundelRequirement, "room_select_roundel_requirement").Validated();
    KEY(DefaultDuration, "default_duration");
    KEY(CustomDeepLinkURI, "custom_deep_link_uri");
    KEY(PopupPriority, "popup_priority");
    KEY(SharedItemLimit, "shared_item_limit");
    KEY(AdminDescription, "admin_desc");
    KEY(Popups, "active_pop_ups");
    KEY(PopupTriggers, "popup_triggers").Validated();
    KEY(ActivationTriggers, "activation_triggers").Validated();
    KEY(DeactivationTriggers, "deactivation_triggers").Validated();
    KEY(IsOneTimeOffer, "one_time_offer");
    KEY(IsRollingOffer, "rolling_offer");
    KEY(Hidden, "hidden");
    KEY(CouponRedemption, "coupon_redemption");
    KEY(CloseAfterOnePurchase, "close_after_one_purchase");
    KEY(segmentedId, "segment_id");
    KEY(OnOpenPurchaseCompletePopupAction, "on_open_purchase_complete_popup_action");
    KEY(SeasonId, "season_id");
    KEY(SkinType, "skin_type");
    KEY(SegmentedName, "segment_name");
    KEY(PurchaseCompletePopupPrefab, "purchase_complete_popup_prefab");
    KEY(RollingOfferScrollingEnabled, "rolling_offer_scrolling_enabled");
    KEY(RollingOfferFirstTimeAnimation, "rolling_offer_first_time_animation");
    KEY(Items, "items").Validated();
    KEY(StringFields, "strings");
    KEY(ImageFields, "images");
    KEY(ColorFields, "colors");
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
        if (!known.Add(item->ShopItem)) services.RecordError("The offer has " + TextOf(item->ShopItem) + " twice.");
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
