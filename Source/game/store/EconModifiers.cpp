#include "game/store/EconModifiers.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/Popups.h"
#include "game/resources/ProtoResource.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(EconEQPopupState, HasPurchase, ClubAndDaily, HasZidor)

QZ_CONTENT_PART(EconEQInfoPopup, QZ_KEY(InforSourceNames, "infor_source_name"), QZ_KEY(ActivePopup, "infor_popup"))

QZ_CONTENT_PART(SlotChipModifier, QZ_KEY(PayoutMultipliers, "payout_multipliers"))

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

QZ_CONTENT(ProtoEconModifiers, Category("econ_modifiers"), QZ_KEY(EconRequirement, "requirement"),
           QZ_KEY(ResourceMultiplierTables, "resource_multiplier"), QZ_KEY(SlotChipModifier, "slotchips_modifier"),
           QZ_KEY(EconEqInfoPopup, "popup_config"))

void ProtoEconModifiers::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (const auto& [resource, table] : ResourceMultiplierTables)
        services.ReadReference(json.JsonPath() + ".resource_multiplier", resource, TypeOf<ProtoResource>());
}

void ProtoEconModifiers::Validate(IValidationServices& services) {
    static constexpr std::string_view cSources[] = {EconSource::OFFERS, EconSource::STORE_BONUS,
                                                    EconSource::DAILY_BONUS, EconSource::HOURLY_BONUS};
    ProtoObject::Validate(services);
    for (const auto& [resource, table] : ResourceMultiplierTables)
        for (const auto& [source, multiplier] : table->modifierTable)
            if (!std::ranges::count(cSources, source))
                services.RecordError(
                    Format("'{0}' isn't one of the sources of {1}: {2}.", source, resource, Join(cSources, ", ")));
}

FixedPointNumber ProtoEconModifiers::GetMultiplier(const std::string& resourcePath, const std::string& source) const {
    const Ref<ResourceMultiplierTable>* table = ResourceMultiplierTables.Find(resourcePath);
    const ResourceMultiplierTable::Multiplier* multiplier = table ? (*table)->modifierTable.Find(source) : nullptr;
    if (!multiplier) return FixedPointNumber::One;
    return (*multiplier)->Evaluate(New<ResourceMultiplierTable::ResourceMultiplierTableContext>());
}

} // namespace Brackwen::Sim::Proto
