#include "game/loot/EventLootTables.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void EventLootTableRequirementContext::Describe(DescriptionOf<EventLootTableRequirementContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("ZidorRoom", &EventLootTableRequirementContext::ZidorRoom);
    type.Field("BetLevel", &EventLootTableRequirementContext::BetLevel);
}

QZ_CONTENT(ProtoEventLootTable, Category("event_loot_tables"), QZ_KEY(Name, "name"), QZ_KEY(Description, "description"),
           QZ_KEY(PriorityOrder, "priority_order"), QZ_KEY(UxXpMultiplier, "ux_xp_multiplier"),
           QZ_KEY(UxChipMultiplier, "ux_chip_multiplier"), QZ_KEY(IconTemplate, "icon_template"),
           QZ_KEY(AwardIconTemplate, "award_icon_template"), QZ_KEY(Requirements, "requirements").Validated(),
           QZ_KEY(LootTable, "loot").Required("ProtoEventLootTable must specify a loot table.").Validated())

} // namespace Brackwen::Sim::Proto
