#pragma once
// An offer: some items that the shop sells for a limited time, and where the client shows them.
//
//     "tactical_offers": {"welcome": {"default_duration": "2h", "roundel_prefab": "WelcomeRoundel",
//                                     "items": [{"shop_item": "shop_items.welcome_pack", "allowance": 1}],
//                                     "activation_triggers": [{"event": "PlayerLevelUpEvent"}]}}
//
// The items of a rolling offer are bought one after the other. TacticalOfferManager.h runs the offers.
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
        int32_t Allowance = 1; // unlimited below 1
    };
    using Triggers = std::vector<Ref<OfferTrigger>>;
    using Condition = Ref<Express::CompiledExpression<TacticalOfferContext, bool>>;
    using Requirement = Ref<ProtoRequirement<TacticalOfferContext>>;

    static void Describe(DescriptionOf<ProtoTacticalOffer>& type);
    void Validate(IValidationServices& services) override;

    std::vector<ProtoRef<ProtoShopItem>> ShopItems() const;
    bool Has(const std::string& shopItem) const; // by the path of its content

    // Duration and items.
    TimeSpan DefaultDuration;
    std::vector<Ref<OfferItem>> Items;
    int32_t SharedItemLimit = 0; // for all items together, in place of their allowances; no limit below 1
    Triggers ActivationTriggers, DeactivationTriggers;
    bool IsRollingOffer = false;
    bool IsOneTimeOffer = false; // once in a player's life

    // Places. The offer isn't shown in a place whose prefab is empty.
    std::string PopupPrefab, CarouselPrefab, RoundelPrefab, RoomSelectBannerPrefab;
    Triggers PopupTriggers;
    Condition CarouselRequirement, RoundelRequirement, RoomSelectBannerRequirement; // always met if null
    Requirement PreZidorRoundelRequirement, RoomSelectRoundelRequirement;           // never met if null
    int32_t PopupPriority = 0;
    Array<ProtoRef<ProtoPopup>> Popups; // queued while the offer is active
    bool Hidden = false;

    // Presentation in the client.
    Dictionary<std::string, Ref<LocalizedString>> StringFields;
    Dictionary<std::string, std::string> ImageFields, ColorFields;
    std::string SkinType, CustomDeepLinkURI, CouponRedemption;
    std::string PurchaseCompletePopupPrefab, OnOpenPurchaseCompletePopupAction;
    bool CloseAfterOnePurchase = true;
    bool RollingOfferScrollingEnabled = true, RollingOfferFirstTimeAnimation = true;

    // For the telemetry, and for authors of content.
    std::string SeasonId, SegmentedName, AdminDescription;
    int32_t segmentedId = 0;
};

} // namespace Brackwen::Sim::Proto
