#include "game/zidor/round/PreplacedPowerups.h"

#include "game/loot/RollStrategy.h"

namespace Vintrel::Sim::ZidorSim {

PreplacedPowerups::PreplacedPowerups(Ref<PreplacedPowerupTable> table,
                                     const std::vector<Ref<EventPreplacedPowerups>>& events,
                                     Ref<PowerupContext> context)
    : _table(std::move(table)), _context(std::move(context)) {
    const auto& strategies = RandomTables::DefaultRollStrategyFactory::Singleton();
    for (const Ref<EventPreplacedPowerups>& event : events)
        for (const Ref<PowerupEntry>& entry : event->Powerups->Roll(strategies, _context))
            Merge(entry, event->SameCategoryResolution);
}

void PreplacedPowerups::ForEach(const std::function<void(const PowerupEntry&)>& visit) const {
    const auto& strategies = RandomTables::DefaultRollStrategyFactory::Singleton();
    for (const Ref<PowerupEntry>& entry : _table->Roll(strategies, _context))
        if (std::ranges::find(_replaced, entry->Powerup->Category) == _replaced.end()) visit(*entry);
    for (const Ref<PowerupEntry>& entry : _added) visit(*entry);
}

// Adds an event's powerup. A card may have two powerups of each category. From the third one on, `resolution` applies.
void PreplacedPowerups::Merge(const Ref<PowerupEntry>& entry, SameCategoryResolutionMethod resolution) {
    const PowerupCategory category = entry->Powerup->Category;
    if (category != PowerupCategory::None) {
        int32_t count = 0;
        ForEach([&](const PowerupEntry& other) { count += other.Powerup->Category == category; });
        if (count >= 2 && resolution == SameCategoryResolutionMethod::Skip) return;
        if (count >= 2 && resolution == SameCategoryResolutionMethod::Replace) {
            _replaced.push_back(category);
            std::erase_if(_added, [&](const auto& added) { return added->Powerup->Category == category; });
        }
    }
    _added.push_back(entry);
}

} // namespace Vintrel::Sim::ZidorSim
