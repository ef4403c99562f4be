#pragma once
// The powerups that are on a card when the round begins. They come from the room's table and from live events. Events
// may also replace powerups from the table.
//
//     const PreplacedPowerups powerups(room->PreplacedPowerups, sim->GetEventPreplacedPowerups(), context);
//     powerups.ForEach([&](const PowerupEntry& entry) { … });
//
// Each ForEach rolls the room's table again, one entry at a time. Therefore, random numbers used by `visit` are
// interleaved with those of the table.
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
    std::vector<PowerupCategory> _replaced; // categories whose powerups from the table are omitted
    std::vector<Ref<PowerupEntry>> _added;
};

} // namespace Vintrel::Sim::ZidorSim
