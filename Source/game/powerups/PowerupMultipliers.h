#pragma once
// Multipliers for the powerups that are on the cards at the start of a round. They are defined by the bet level, and
// modified by live events.
//
//     const auto multipliers = GetPowerupMultipliers(sim, londonID, *betLevel);
//     const int32_t* chests = multipliers.Find(treasureChest);
//
// The multipliers of all active events are applied in order. Events of the season pass are only included if the player
// has unlocked the pass.
#include "game/zidor/content/PowerupEntries.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;
}

namespace Brackwen::Sim::Meta {

using PowerupMultipliers = Dictionary<ProtoRef<ProtoPowerup>, int32_t>;

PowerupMultipliers GetPowerupMultipliers(const Ref<MetaSimulation>& sim, const ProtoRef<ProtoZidorRoom>& room,
                                         const ProtoZidorBetLevel& bet);
PowerupMultipliers GetPowerupMultipliers(const Ref<MetaSimulation>& sim, const ProtoRef<ProtoZidorRoom>& room,
                                         const ProtoZidorBetLevel& bet,
                                         const std::vector<Ref<EventPowerupMultipliers>>& eventMultipliers);

} // namespace Brackwen::Sim::Meta
