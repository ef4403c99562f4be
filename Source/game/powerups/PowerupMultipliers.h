#pragma once
// The multipliers of the powerups that are on the cards from the start of a round. The bet level sets them, and live
// events change them.
//
//     const auto multipliers = GetPowerupMultipliers(sim, londonID, *betLevel);
//     const int32_t* chests = multipliers.Find(treasureChest);
//
// Only events that are running count, in their order, and those of the season pass only once the player has unlocked
// that feature.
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
                                         const std::vector<Ref<EventPowerupMultipliers>>& ofEvents);

} // namespace Brackwen::Sim::Meta
