#include "game/powerups/PowerupInventory.h"

namespace Brackwen::Sim::Meta {

void PowerupInventory::Describe(DescriptionOf<PowerupInventory>& type) { DescribeStacks(type); }

} // namespace Brackwen::Sim::Meta
