#include "game/offers/GiftOfTheDay.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/Shop.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

using Settings = ProtoMiscellaneous;

// The gifts for each day of the week, starting on Sunday.
static constexpr ProtoRef<ProtoTacticalOffer> Settings::*cGifts[] = {
    &Settings::SundayDailyStoreFreeItem,    &Settings::MondayDailyStoreFreeItem,   &Settings::TuesdayDailyStoreFreeItem,
    &Settings::WednesdayDailyStoreFreeItem, &Settings::ThursdayDailyStoreFreeItem, &Settings::FridayDailyStoreFreeItem,
    &Settings::SaturdayDailyStoreFreeItem};

ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim) {
    const auto settings = sim->ProtoResolver()->GetOrDefaultByID<Settings>(HardCodedProtoIDs::Misc);
    if (!settings) return {};
    const auto& newcomerRequirement = settings->GiveFTUEStoreItem;
    if (newcomerRequirement && newcomerRequirement->CheckRequirements(New<MetaSimContext>(sim)))
        return settings->FTUEDailyStoreFreeItem;
    return (*settings).*cGifts[sim->Now().ToDateTime().DayOfWeek()];
}

bool IsGiftWaiting(const Ref<MetaSimulation>& sim) {
    const auto store =
        sim->ProtoResolver()->GetOrDefaultByID<Proto::ProtoShopStorefront>(HardCodedProtoIDs::Storefronts::Main);
    const auto isGift = [&](const Ref<Proto::ProtoShopItem>& proto) {
        if (proto->Costs || proto->IAPProduct) return false;
        const auto item = New<Store::ShopItem>(sim->Shop(), proto);
        return item->DetermineStorefrontVisibility(store) == Store::StorefrontVisibility::Visible &&
               item->MeetsPurchasingRequirements() && !Store::Shop::IsItemSoldOut(item);
    };
    return std::ranges::any_of(sim->Shop()->Providers(),
                               [&](const auto& stock) { return std::ranges::any_of(stock->ActiveStock(), isGift); });
}

} // namespace Brackwen::Sim::Meta
