#pragma once
// An offer that is active for the player. It also provides the shop with the offer's items.
//
//     for (const auto& [id, offer] : sim->TacticalOfferManager()->TrackedOffers())
//         if (offer->CheckRoundelRequirement()) ShowRoundel(*offer->Proto(), offer->EndTime);
//
//     offer->DetermineRemainingAllowanceFor(item)              // ShopStockProvider.h
#include "game/offers/ProtoTacticalOffer.h"
#include "game/store/ShopStockProvider.h"

namespace Brackwen::Sim::Meta {

class TacticalOffer final : public ShopStockProvider {
public:
    TacticalOffer() = default; // for deserialization
    TacticalOffer(ProtoRef<ProtoTacticalOffer> proto, std::string offerID, DateTime endTime)
        : OfferId(std::move(offerID)), EndTime(endTime), _protoRef(std::move(proto)) {}
    static void Describe(DescriptionOf<TacticalOffer>& type);

    Ref<ProtoTacticalOffer> Proto() const { return Current(_protoRef); } // null if a patch has removed the offer
    const ProtoRef<ProtoTacticalOffer>& ProtoReference() const noexcept { return _protoRef; }

    std::vector<Item> ActiveStock() const override;
    Allowance DetermineTotalAllowanceFor(const Item& item) const override;
    bool HasShopStockRemaining() const;

    // Returns whether `item` is the current item of a rolling offer. Always true for other offers.
    bool IsNextItem(const Item& item) const;
    void IncreaseRollingOfferProgress();
    bool RollingOffer_CurrentItemIsFree() const;

    void StartSession() { PopupShownThisSession = false; }
    void IncreasePopupShowCount();
    bool EnablePip() const; // true for rolling offers that haven't been seen yet or whose current item is free

    // These functions return whether the client may currently show the offer in the given place.
    bool CheckPopupRequirement(EnumTriggerType moment) const;
    bool CheckRoundelRequirement() const;
    bool CheckCarouselRequirement() const;
    bool CheckRoomSelectBannerRequirement() const;
    bool CheckPreZidorRoundelRequirement() const;
    bool CheckRoomSelectRoundelRequirement() const;

    std::string OfferId; // the offer's key in TacticalOfferManager
    DateTime EndTime;
    int32_t PopupShownCount = 0;
    bool PopupShownThisSession = false;
    int32_t RollingOfferProgress = 0; // index of the current item, or the number of items once all have been bought

protected:
    void Listen(SimSubscriber& events) override;

private:
    Ref<Proto::TacticalOfferContext> MakeContext() const;
    Item CurrentItem() const;

    ProtoRef<ProtoTacticalOffer> _protoRef;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

// The context of the requirements that decide where an offer is shown.
class TacticalOfferContext final : public MetaSimContext {
public:
    explicit TacticalOfferContext(const Ref<Meta::TacticalOffer>& offer = {});
    static void Describe(DescriptionOf<TacticalOfferContext>& type);

    bool HasShopStockRemaining() const { return TacticalOffer->HasShopStockRemaining(); }

    const Ref<Meta::TacticalOffer> TacticalOffer;
};

} // namespace Brackwen::Sim::Proto
