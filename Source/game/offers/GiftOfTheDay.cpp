#include "game/offers/GiftOfTheDay.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/Shop.h"

#include <ranges>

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

std::string FindGiftTab(const Ref<MetaSimulation>& sim) {
    const auto store =
        sim->ProtoResolver()->GetOrDefaultByID<Proto::ProtoShopStorefront>(HardCodedProtoIDs::Storefronts::Main);
    const auto isGift = [&](const Ref<Proto::ProtoShopItem>& proto) {
        if (proto->Costs || proto->IAPProduct) return false;
        const auto item = New<Store::ShopItem>(sim->Shop(), proto);
        return item->DetermineStorefrontVisibility(store) == Store::StorefrontVisibility::Visible &&
               item->MeetsPurchasingRequirements() && !Store::Shop::IsItemSoldOut(item);
    };
    const auto providers = sim->Shop()->Providers();
    for (const auto& stock : std::views::reverse(providers)) // offers first, because they end
        for (const Ref<Proto::ProtoShopItem>& proto : stock->ActiveStock())
            if (isGift(proto)) return proto->CategoryOn(store)->CategoryId();
    return {};
}

} // namespace Brackwen::Sim::Meta
