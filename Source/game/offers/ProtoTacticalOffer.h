#pragma once
// An offer: a set of items that the shop sells for a limited time, and the places where the client shows them.
//
//     "tactical_offers": {"welcome": {"default_duration": "2h", "roundel_prefab": "WelcomeRoundel",
//                                     "room_select_banner_prefab": "UI/Hud/OfferBanner",
//                                     "items": [{"shop_item": "shop_items.welcome_pack", "allowance": 1}],
//                                     "activation_triggers": [{"event": "PlayerLevelUpEvent"}]}}
//
// The items of a rolling offer can only be bought in order. TacticalOfferManager activates the offers.
#include "game/offers/OfferTrigger.h"
#include "game/store/ProtoShopItem.h"
#include "game/store/ShopStockQuantity.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoPopup;
class TacticalOfferContext;

class ProtoTacticalOffer final : public ProtoObject {
public:
    class OfferItem final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<OfferItem>& type);

        ProtoRef<ProtoShopItem> ShopItem;
        int32_t Allowance = 1; // how often the item can be bought; unlimited if less than 1
    };
    using Triggers = std::vector<Ref<OfferTrigger>>;
    using Condition = Ref<Express::CompiledExpression<TacticalOfferContext, bool>>;
    using Requirement = Ref<ProtoRequirement<TacticalOfferContext>>;

    static void Describe(DescriptionOf<ProtoTacticalOffer>& type);
    void Validate(IValidationServices& services) override;

    std::vector<ProtoRef<ProtoShopItem>> ShopItems() const;
    bool Has(const std::string& shopItem) const; // takes the path of the item's content

    // Duration and items.
    TimeSpan DefaultDuration;
    std::vector<Ref<OfferItem>> Items;
    int32_t SharedItemLimit = 0; // if positive, a shared purchase limit that replaces the items' allowances
    Triggers ActivationTriggers, DeactivationTriggers;
    bool IsRollingOffer = false;
    bool IsOneTimeOffer = false; // each player can get the offer only once

    // Where the offer is shown. If a prefab is empty, the offer isn't shown in that place.
    std::string PopupPrefab, CarouselPrefab, RoundelPrefab, RoomSelectBannerPrefab;
    Triggers PopupTriggers;
    Condition CarouselRequirement, RoundelRequirement, RoomSelectBannerRequirement; // always met if null
    Requirement PreZidorRoundelRequirement, RoomSelectRoundelRequirement;           // never met if null
    int32_t PopupPriority = 0;
    Array<ProtoRef<ProtoPopup>> Popups; // popups that are queued while the offer is active
    bool Hidden = false;

    // Presentation in the client.
    Dictionary<std::string, Ref<LocalizedString>> StringFields;
    Dictionary<std::string, std::string> ImageFields, ColorFields;
    std::string SkinType, CustomDeepLinkURI, CouponRedemption;
    std::string PurchaseCompletePopupPrefab, OnOpenPurchaseCompletePopupAction;
    bool CloseAfterOnePurchase = true;
    bool RollingOfferScrollingEnabled = true, RollingOfferFirstTimeAnimation = true;

    // For telemetry and content authors.
    std::string SeasonId, SegmentedName, AdminDescription;
    int32_t segmentedId = 0;
};

} // namespace Brackwen::Sim::Proto
