#include "game/loot/LootContexts.h"

namespace Brackwen::Sim::Proto {

void ILootTableContext::Describe(DescriptionOf<ILootTableContext>& type) { type.Implements<IRandomContext>(); }

} // namespace Brackwen::Sim::Proto
