#pragma once
// Multiplies what players get, by where they stand: the first whose requirement is met counts.
//
//     "econ_modifiers": {"late": {"requirement": {"exp": "Sim.Player.Level >= 10"},
//                                 "resource_multiplier": {"resources.stamina": {"hourly_bonus": "1.5"}}}}
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"

namespace Brackwen::Sim::Meta {

class IResourceMultiplierTable {
public:
    virtual ~IResourceMultiplierTable() = default;
    // By the path of the resource's content, and where it comes from: "daily_bonus". 1 changes nothing.
    virtual FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const = 0;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Proto {

class SlotChipModifier final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<SlotChipModifier>& type);

    Array<int32_t> PayoutMultipliers;
};

class ResourceMultiplierTable final : public ProtoComponent {
public:
    class ResourceMultiplierTableContext final : public Object {
    public:
        static void Describe(DescriptionOf<ResourceMultiplierTableContext>& type);
    };
    using Multiplier = Ref<Express::CompiledExpression<ResourceMultiplierTableContext, FixedPointNumber>>;

    static void Describe(DescriptionOf<ResourceMultiplierTable>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Dictionary<std::string, Multiplier> modifierTable; // by source
};

class ProtoEconModifiers final : public ProtoObject, public IResourceMultiplierTable {
public:
    static void Describe(DescriptionOf<ProtoEconModifiers>& type);

    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;

    Ref<ProtoRequirement<MetaSimContext>> EconRequirement;
    Dictionary<std::string, Ref<ResourceMultiplierTable>> ResourceMultiplierTables; // by resource
    Ref<Proto::SlotChipModifier> SlotChipModifier;
};

} // namespace Brackwen::Sim::Proto
