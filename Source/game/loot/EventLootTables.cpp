#include "game/loot/EventLootTables.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void EventLootTableRequirementContext::Describe(DescriptionOf<EventLootTableRequirementContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("ZidorRoom", &EventLootTableRequirementContext::ZidorRoom);
    type.Field("BetLevel", &EventLootTableRequirementContext::BetLevel);
}

CONTENT(ProtoEventLootTable, Category("event_loot_tables"), KEY(Name, "name"), KEY(Description, "description"),
        KEY(PriorityOrder, "priority_order"), KEY(UxXpMultiplier, "ux_xp_multiplier"),
        KEY(UxChipMultiplier, "ux_chip_multiplier"), KEY(IconTemplate, "icon_template"),
        KEY(AwardIconTemplate, "award_icon_template"), KEY(Requirements, "requirements").Validated(),
        KEY(LootTable, "loot").Required("ProtoEventLootTable must specify a loot table.").Validated())

} // namespace Brackwen::Sim::Proto
