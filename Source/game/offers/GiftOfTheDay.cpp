#include "game/offers/GiftOfTheDay.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/settings/ProtoMiscellaneous.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

using Settings = ProtoMiscellaneous;

// The gifts for each day of the week, starting on Sunday, followed by the gift for new players.
static constexpr ProtoRef<ProtoTacticalOffer> Settings::*cGifts[] = {
    &Settings::SundayDailyStoreFreeItem,    &Settings::MondayDailyStoreFreeItem,   &Settings::TuesdayDailyStoreFreeItem,
    &Settings::WednesdayDailyStoreFreeItem, &Settings::ThursdayDailyStoreFreeItem, &Settings::FridayDailyStoreFreeItem,
    &Settings::SaturdayDailyStoreFreeItem,  &Settings::FTUEDailyStoreFreeItem};

ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim) {
    const auto settings = sim->ProtoResolver()->GetOrDefaultByID<Settings>(HardCodedProtoIDs::Misc);
    if (!settings) return {};
    const auto& newcomerRequirement = settings->GiveFTUEStoreItem;
    if (newcomerRequirement && newcomerRequirement->CheckRequirements(New<MetaSimContext>(sim)))
        return settings->FTUEDailyStoreFreeItem;
    return (*settings).*cGifts[sim->Now().ToDateTime().DayOfWeek()];
}

bool IsGiftWaiting(const Ref<MetaSimulation>& sim) {
    const auto settings = sim->ProtoResolver()->GetOrDefaultByID<Settings>(HardCodedProtoIDs::Misc);
    if (!settings) return false;
    return std::ranges::any_of(cGifts, [&](const auto& gift) {
        const auto offer = sim->TacticalOfferManager()->GetTacticalOffer(((*settings).*gift).Proto());
        return offer && offer->HasShopStockRemaining();
    });
}

} // namespace Brackwen::Sim::Meta
