#include "game/offers/GiftOfTheDay.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/settings/ProtoMiscellaneous.h"

namespace Brackwen::Sim::Meta {

ProtoRef<Proto::ProtoTacticalOffer> GiftOfTheDay(const Ref<MetaSimulation>& sim) {
    using Settings = ProtoMiscellaneous;
    static constexpr ProtoRef<ProtoTacticalOffer> Settings::*cDays[] = {
        &Settings::SundayDailyStoreFreeItem,   &Settings::MondayDailyStoreFreeItem,
        &Settings::TuesdayDailyStoreFreeItem,  &Settings::WednesdayDailyStoreFreeItem,
        &Settings::ThursdayDailyStoreFreeItem, &Settings::FridayDailyStoreFreeItem,
        &Settings::SaturdayDailyStoreFreeItem};
    const auto settings = sim->ProtoResolver()->GetOrDefaultByID<Settings>(HardCodedProtoIDs::Misc);
    if (!settings) return {};
    const auto& isNew = settings->GiveFTUEStoreItem;
    if (isNew && isNew->CheckRequirements(New<MetaSimContext>(sim))) return settings->FTUEDailyStoreFreeItem;
    return (*settings).*cDays[sim->Now().ToDateTime().DayOfWeek()];
}

} // namespace Brackwen::Sim::Meta
