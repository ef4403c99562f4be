#pragma once
// How much more each powerup does that lies on the cards from the start of a round: what the bet offers, and what the
// live events make of it.
//
//     const auto multipliers = GetPowerupMultipliers(sim, londonID, *betLevel);
//     const int32_t* chests = multipliers.Find(treasureChest);
//
// Those events count that are running, in their order; that of the season pass once the player has that feature.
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
