#pragma once
// What lies on a card when the round begins: what the room's table gives, and what live events add to it or put in its
// place.
//
//     const PreplacedPowerups powerups(room->PreplacedPowerups, sim->GetEventPreplacedPowerups(), context);
//     powerups.ForEach([&](const PowerupEntry& entry) { … });
//
// Each walk rolls the room's table anew, and lazily: what the caller draws meanwhile lies between its draws.
#include "game/zidor/content/ProtoPowerup.h"

#include <functional>

namespace Vintrel::Sim::ZidorSim {

class PreplacedPowerups {
public:
    PreplacedPowerups(Ref<PreplacedPowerupTable> table, const std::vector<Ref<EventPreplacedPowerups>>& events,
                      Ref<PowerupContext> context);

    void ForEach(const std::function<void(const PowerupEntry&)>& visit) const;

private:
    void Merge(const Ref<PowerupEntry>& entry, SameCategoryResolutionMethod resolution);

    Ref<PreplacedPowerupTable> _table;
    Ref<PowerupContext> _context;
    std::vector<PowerupCategory> _replaced; // of which the room gives nothing any more
    std::vector<Ref<PowerupEntry>> _added;
};

} // namespace Vintrel::Sim::ZidorSim
