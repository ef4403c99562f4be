#include "game/loot/LootCommands.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/resources/ProtoResource.h"
#include "game/stats/StatTracker.h"

namespace Brackwen::Sim::Meta::Commands {

namespace Resources = HardCodedProtoIDs::Resources;

static void GrantResource(MetaSimulation& sim, int32_t resourceID, int32_t amount) {
    const Ref<Proto::ProtoResource> resource = sim.ProtoResolver()->GetByID<Proto::ProtoResource>(resourceID);
    GrantLoot(sim, {{.Type = LootType::Resource, .Proto = resource, .Amount = FixedPointNumber(amount)}},
              {.Celebration = false});
}

QZ_COMMAND(IncreaseChipsCmd, "meta_sim_commands.increase_chips", IncreaseAmount)
void IncreaseChipsCmd::Apply(MetaSimulation& sim) const {
    GrantResource(sim, Resources::Chips, IncreaseAmount);
    sim.Stats()->ReportStat({"daily_consolations", 1});
}

QZ_COMMAND(IncreaseSweepstakeEntryCmd, "meta_sim_commands.increase_sweepstake_entries", IncreaseAmount)
void IncreaseSweepstakeEntryCmd::Apply(MetaSimulation& sim) const {
    GrantResource(sim, Resources::SweepstakeEntries, IncreaseAmount);
}

QZ_SERIALIZED_RECORD(LootDescriptor, Loot, HonorSoftCap)

QZ_COMMAND(DEBUG_GenerateLootCmd, "meta_sim_commands.DEBUG_generate_loot", LootDescriptors)
void DEBUG_GenerateLootCmd::Apply(MetaSimulation& sim) const {
    for (const auto& [loot, honorSoftCap] : LootDescriptors) ClaimLoot(sim, {loot}, {.HonorSoftCap = honorSoftCap});
}

} // namespace Brackwen::Sim::Meta::Commands
