#pragma once
// What loot tables are rolled for. Features add to this what the content of their tables may look at.
#include "game/SimContext.h"

namespace Brackwen::Sim::Proto {

class ILootTableContext : public IRandomContext {
public:
    static void Describe(DescriptionOf<ILootTableContext>& type);
};

} // namespace Brackwen::Sim::Proto
