#include "game/powerups/PowerupMultipliers.h"

#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/rewards/PlayerStanding.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"

namespace Brackwen::Sim::Meta {

// Applies SameCategoryResolution: removes other powerups of the same category, or returns false if one of them blocks
// the new powerup.
static bool ResolveCategoryConflict(PowerupMultipliers& multipliers, const EventPowerupMultiplier& added) {
    const PowerupCategory category = added.Powerup->Category;
    if (category == PowerupCategory::None) return true;
    const auto isRival = [&](const auto& entry) {
        return entry.first != added.Powerup && entry.first->Category == category;
    };
    if (added.SameCategoryResolution == SameCategoryResolutionMethod::Skip)
        return std::ranges::none_of(multipliers, isRival);
    if (added.SameCategoryResolution == SameCategoryResolutionMethod::Replace) multipliers.RemoveWhere(isRival);
    return true;
}

static void Merge(PowerupMultipliers& multipliers, const EventPowerupMultiplier& added, int32_t betTier) {
    if (!added.Powerup || betTier < 1 || added.MultipliersByBetLevel.empty() ||
        !ResolveCategoryConflict(multipliers, added))
        return;
    const int32_t value = AtOrLast(added.MultipliersByBetLevel, betTier - 1); // tiers are numbered from 1
    int32_t* current = multipliers.Find(added.Powerup);
    if (!current)
        multipliers.Add(added.Powerup, value);
    else if (added.SamePowerupResolution == SamePowerupResolutionMethod::Override)
        *current = value;
    else if (added.SamePowerupResolution == SamePowerupResolutionMethod::Stack)
        *current *= value;
}

PowerupMultipliers GetPowerupMultipliers(const Ref<MetaSimulation>& sim, const ProtoRef<ProtoZidorRoom>& room,
                                         const ProtoZidorBetLevel& bet,
                                         const std::vector<Ref<EventPowerupMultipliers>>& eventMultipliers) {
    PowerupMultipliers multipliers;
    const auto context = New<MetaSimContext>(sim);
    for (const auto& [path, offered] : bet.PreplacedPowerupsMultipliers)
        if (offered->Powerup && offered->Multiplier >= 1 &&
            (!offered->IncludeIf || offered->IncludeIf->Evaluate(context)))
            multipliers.TryAdd(offered->Powerup, offered->Multiplier);
    for (const Ref<EventPowerupMultipliers>& event : eventMultipliers)
        if (std::ranges::count(event->Rooms, room))
            for (const auto& added : event->Multipliers) Merge(multipliers, *added, bet.BetTier);
    return multipliers;
}

PowerupMultipliers GetPowerupMultipliers(const Ref<MetaSimulation>& sim, const ProtoRef<ProtoZidorRoom>& room,
                                         const ProtoZidorBetLevel& bet) {
    std::vector<Ref<EventPowerupMultipliers>> eventMultipliers;
    for (const ProtoRef<ProtoScheduledEvent>& event : sim->EventScheduler()->GetActiveEventProtos())
        if (sim->ZidorPass()->UnlockedFeature() || !event->IsZidorPassEvent())
            std::ranges::copy(event->PowerupMultipliers, std::back_inserter(eventMultipliers));
    return GetPowerupMultipliers(sim, room, bet, eventMultipliers);
}

} // namespace Brackwen::Sim::Meta
