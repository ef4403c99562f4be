#include "game/offers/TacticalOffer.h"

#include "game/MetaSimulation.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/offers/TacticalOfferManager.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

TacticalOfferContext::TacticalOfferContext(const Ref<Meta::TacticalOffer>& offer)
    : MetaSimContext(offer ? offer->MetaSim() : nullptr), TacticalOffer(offer) {}

void TacticalOfferContext::Describe(DescriptionOf<TacticalOfferContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("TacticalOffer", &TacticalOfferContext::TacticalOffer);
    type.Property("HasShopStockRemaining", &TacticalOfferContext::HasShopStockRemaining);
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

using Store::ShopStockQuantity;

void TacticalOffer::Describe(DescriptionOf<TacticalOffer>& type) {
    using Self = TacticalOffer;
    type.Base<ShopStockProvider>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, OfferId, EndTime, PopupShownCount, PopupShownThisSession,
            RollingOfferProgress)
    QZ_EACH(QZ_PROPERTY, Proto, EnablePip)
    QZ_EACH(QZ_METHOD, RollingOffer_CurrentItemIsFree)
}

std::vector<ShopStockProvider::Item> TacticalOffer::ActiveStock() const {
    std::vector<Item> stock;
    if (const Ref<ProtoTacticalOffer> proto = Proto())
        for (const Ref<ProtoTacticalOffer::OfferItem>& item : proto->Items)
            if (const Item known = Current(item->ShopItem)) stock.push_back(known);
    return stock;
}

ShopStockProvider::Allowance TacticalOffer::DetermineTotalAllowanceFor(const Item& item) const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (!proto) return {};
    const auto entry = std::ranges::find_if(
        proto->Items, [ref = ProtoRef<ProtoShopItem>(item)](const auto& each) { return each->ShopItem == ref; });
    if (entry == proto->Items.end()) return {};
    if (!IsNextItem(item)) return ShopStockQuantity::Zero; // a rolling offer only sells its next item
    if (proto->SharedItemLimit > 0)
        return PurchaseCount() < proto->SharedItemLimit ? Allowance(ShopStockQuantity(proto->SharedItemLimit))
                                                        : std::nullopt;
    return (*entry)->Allowance < 1 ? ShopStockQuantity::Infinite : ShopStockQuantity((*entry)->Allowance);
}

bool TacticalOffer::HasShopStockRemaining() const {
    return std::ranges::any_of(ActiveStock(), [this](const Item& item) {
        return DetermineRemainingAllowanceFor(item).value_or(ShopStockQuantity::Zero) > ShopStockQuantity::Zero;
    });
}

ShopStockProvider::Item TacticalOffer::CurrentItem() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (!proto || !proto->IsRollingOffer || RollingOfferProgress >= std::ssize(proto->Items)) return {};
    return Current(proto->Items[static_cast<size_t>(RollingOfferProgress)]->ShopItem);
}

bool TacticalOffer::IsNextItem(const Item& item) const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return !proto || !proto->IsRollingOffer || CurrentItem() == item;
}

void TacticalOffer::IncreaseRollingOfferProgress() {
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (proto && proto->IsRollingOffer && RollingOfferProgress < std::ssize(proto->Items)) ++RollingOfferProgress;
}

bool TacticalOffer::RollingOffer_CurrentItemIsFree() const {
    const Item item = CurrentItem();
    return item && !item->Costs && (!item->IAPProduct || item->IAPProduct->Price <= FixedPointNumber::Zero);
}

void TacticalOffer::IncreasePopupShowCount() {
    PopupShownThisSession = true;
    ++PopupShownCount;
}

bool TacticalOffer::EnablePip() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && proto->IsRollingOffer && (PopupShownCount < 1 || RollingOffer_CurrentItemIsFree());
}

Ref<Proto::TacticalOfferContext> TacticalOffer::MakeContext() const {
    return New<Proto::TacticalOfferContext>(RefTo(const_cast<TacticalOffer*>(this)));
}

bool TacticalOffer::CheckPopupRequirement(EnumTriggerType moment) const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (!proto || proto->PopupPrefab.empty()) return false;
    return proto->PopupTriggers.empty() || std::ranges::any_of(proto->PopupTriggers, [&](const auto& trigger) {
               return trigger->Event.empty() && trigger->Trigger == moment &&
                      (!trigger->Requirement || trigger->Requirement->CheckRequirements(MakeContext()));
           });
}

// Offers are only shown in places for which they have a prefab. A null condition counts as met, but a null requirement
// counts as not met.
static bool IsShown(const std::string& prefab, const ProtoTacticalOffer::Condition& condition,
                    const Ref<Proto::TacticalOfferContext>& context) {
    return !prefab.empty() && (!condition || condition->Evaluate(context));
}
static bool IsShown(const std::string& prefab, const ProtoTacticalOffer::Requirement& requirement,
                    const Ref<Proto::TacticalOfferContext>& context) {
    return !prefab.empty() && requirement && requirement->CheckRequirements(context);
}

bool TacticalOffer::CheckRoundelRequirement() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && IsShown(proto->RoundelPrefab, proto->RoundelRequirement, MakeContext());
}
bool TacticalOffer::CheckCarouselRequirement() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && IsShown(proto->CarouselPrefab, proto->CarouselRequirement, MakeContext());
}
bool TacticalOffer::CheckRoomSelectBannerRequirement() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && IsShown(proto->RoomSelectBannerPrefab, proto->RoomSelectBannerRequirement, MakeContext());
}
bool TacticalOffer::CheckPreZidorRoundelRequirement() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && IsShown(proto->RoundelPrefab, proto->PreZidorRoundelRequirement, MakeContext());
}
bool TacticalOffer::CheckRoomSelectRoundelRequirement() const {
    const Ref<ProtoTacticalOffer> proto = Proto();
    return proto && IsShown(proto->RoundelPrefab, proto->RoomSelectRoundelRequirement, MakeContext());
}

void TacticalOffer::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), {this, [](TacticalOffer& self, const DCC::Shared::DCCUpdateLocalEvent&) {
                                                   self.Resubscribe();
                                               }});
    const Ref<ProtoTacticalOffer> proto = Proto();
    if (!proto) return;
    const Ref<MetaSimulation> sim = MetaSim();
    for (const Ref<OfferTrigger>& trigger : proto->DeactivationTriggers)
        trigger->Listen(events, sim, RefTo(this), [sim = WeakRef<MetaSimulation>(sim), id = OfferId] {
            sim.Lock()->TacticalOfferManager()->DeactivateOffer(id);
        });
}

} // namespace Brackwen::Sim::Meta
