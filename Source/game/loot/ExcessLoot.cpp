#include "game/loot/ExcessLoot.h"

#include "game/MetaSimulation.h"
#include "game/loot/LootEvents.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"

namespace Brackwen::Sim::Meta {

void ExcessLootContext::Describe(DescriptionOf<ExcessLootContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("ExcessAmount", &ExcessLootContext::ExcessAmount);
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoExcessLootTable, Category("excess_loot_tables").Base<LootTable<ExcessLootContext>>())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

void GrantExcessLoot(MetaSimulation& sim, const Ref<Proto::ProtoResource>& resource, int32_t excessAmount) {
    if (!resource->ExcessLoot) return;
    std::vector<GeneratedLoot> loot =
        ClaimLoot(sim, RollLoot(*resource->ExcessLoot, New<ExcessLootContext>(RefTo(&sim), excessAmount)),
                  {.IgnoreUnclaimedResources = true}); // prevents endless recursion if this loot is capped, too
    std::erase_if(loot, [](const GeneratedLoot& each) { return each.HasAmount() && each.WholeAmount() <= 0; });
    sim.Player()->Publish(ExcessLootGrantedEvent{resource, excessAmount, std::move(loot)});
}

} // namespace Brackwen::Sim
