#pragma once
// Loot that the player receives in place of the part of a reward that exceeds the soft limit of its resource. If the
// resource has no "excess_loot", that part is lost.
//
//     "resources": {"stamina": {"excess_loot": {"roll_strategy": "SelectAll", "table_entries": [
//         {"loot_type": "resource", "resource": "resources.voucher", "min_amount": "ExcessAmount / 100"}]}}}
#include "game/MetaSimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Meta {

class ExcessLootContext final : public MetaSimContext {
public:
    explicit ExcessLootContext(Ref<MetaSimulation> sim = {}, int32_t excessAmount = 0)
        : MetaSimContext(std::move(sim)), ExcessAmount(excessAmount) {}
    static void Describe(DescriptionOf<ExcessLootContext>& type);

    int32_t ExcessAmount;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class ProtoExcessLootTable final : public LootTable<ExcessLootContext> {
public:
    static void Describe(DescriptionOf<ProtoExcessLootTable>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

void GrantExcessLoot(MetaSimulation& sim, const Ref<Proto::ProtoResource>& resource, int32_t excessAmount);

} // namespace Brackwen::Sim
