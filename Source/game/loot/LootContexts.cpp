#include "game/loot/LootContexts.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void ILootTableContext::Describe(DescriptionOf<ILootTableContext>& type) { type.Implements<IRandomContext>(); }

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void LootAccumulationContext::Describe(DescriptionOf<LootAccumulationContext>& type) { type.Base<MetaSimContext>(); }

void LootMetaSimContext::Describe(DescriptionOf<LootMetaSimContext>& type) { type.Implements<ILootTableContext>(); }
Ref<IRandomNumberGenerator> LootMetaSimContext::Random() const { return _sim->Random(); }

void DailyRewardsContext::Describe(DescriptionOf<DailyRewardsContext>& type) {
    type.Base<LootAccumulationContext>();
    type.Field("RequestLevel", &DailyRewardsContext::RequestLevel);
    type.Field("StarLevelChipsBonus", &DailyRewardsContext::StarLevelChipsBonus);
    type.Field("StreakMultiplier", &DailyRewardsContext::StreakMultiplier);
}

} // namespace Brackwen::Sim::Meta
