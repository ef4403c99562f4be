#include "game/store/EconModifiers.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(EconEQPopupState, HasPurchase, ClubAndDaily, HasZidor)

COMPONENT(EconEQInfoPopup, KEY(InforSourceNames, "infor_source_name"), KEY(ActivePopup, "infor_popup"))

COMPONENT(SlotChipModifier, KEY(PayoutMultipliers, "payout_multipliers"))

void ResourceMultiplierTable::ResourceMultiplierTableContext::Describe(
    DescriptionOf<ResourceMultiplierTableContext>& type) {
    type.Inside<ResourceMultiplierTable>();
}

void ResourceMultiplierTable::Describe(DescriptionOf<ResourceMultiplierTable>& type) {
    ProtoDescription b(type);
    b.Field("modifierTable", &ResourceMultiplierTable::modifierTable).Mark(Serialization::SerializedField());
}

void ResourceMultiplierTable::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    json.GetValue(modifierTable);
}

CONTENT(ProtoEconModifiers, Category("econ_modifiers"), KEY(EconRequirement, "requirement"),
        KEY(ResourceMultiplierTables, "resource_multiplier"), KEY(SlotChipModifier, "slotchips_modifier"),
        KEY(EconEqInfoPopup, "popup_config"))

FixedPointNumber ProtoEconModifiers::GetMultiplier(const std::string& resourcePath, const std::string& source) const {
    const Ref<ResourceMultiplierTable>* table = ResourceMultiplierTables.Find(resourcePath);
    const ResourceMultiplierTable::Multiplier* multiplier = table ? (*table)->modifierTable.Find(source) : nullptr;
    if (!multiplier) return FixedPointNumber::One;
    return (*multiplier)->Evaluate(New<ResourceMultiplierTable::ResourceMultiplierTableContext>());
}

} // namespace Brackwen::Sim::Proto
