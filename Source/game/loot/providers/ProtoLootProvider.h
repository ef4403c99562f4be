#pragma once
// Loot that the player receives at regular intervals: an amount of a resource, a roll of a loot table, or both.
//
//     "loot_providers": {
//         "chip_drip": {"resource": "resources.stamina", "amount": 25, "interval": "5m"},
//         "gifts": {"loot": {…}, "interval": "8h", "get_amount": "Value * Sim.Player.Level"}}
//
// A loot provider only runs if "misc" lists it under "meta_sim" / "loot_providers".
#include "content/compiler/InterpolatedLocString.h"
#include "core/utilities/IQzBindable.h"
#include "game/loot/GeneratedLoot.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

class ProtoLootProvider final : public ProtoObject {
public:
    // The context of "get_amount".
    class Context final : public MetaSimContext {
    public:
        explicit Context(Ref<MetaSimulation> sim = {}, const Sim::LootKey& key = {}, FixedPointNumber value = {})
            : MetaSimContext(std::move(sim)), LootType(key.Type), LootKey(key.Proto.Proto()), Value(value) {}
        static void Describe(DescriptionOf<Context>& type);

        Sim::LootType LootType;
        Ref<ProtoIdentifiable> LootKey;
        FixedPointNumber Value; // the amount before "get_amount" is applied
    };
    using Table = Proto::LootTable<LootAccumulationContext>;

    static void Describe(DescriptionOf<ProtoLootProvider>& type);
    // The loot table is part of the provider, so nothing else validates it.
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override { return {LootTable.Proto()}; }
    void Validate(IValidationServices& services) override;

    // Applies "get_amount" to `value`, and rounds the result down unless fractions are allowed.
    FixedPointNumber GetAmount(const Ref<MetaSimulation>& sim, const LootKey& key, FixedPointNumber value) const;
    std::string FriendlyInterval() const { return _friendlyInterval ? _friendlyInterval->ToString() : ""; }

    ProtoRef<Table> LootTable;
    ProtoRef<ProtoResource> Resource;
    FixedPointNumber Amount; // amount of `Resource` per interval
    TimeSpan Interval;
    // The objects that the amount depends on, for screens that show it. Payouts always compute the amount anew.
    Array<Ref<Express::CompiledExpression<ISimContext<MetaSimulation>, Ref<IQzBindable>>>> Dependencies;

private:
    Ref<InterpolatedLocString> _friendlyInterval;
    bool _allowFractions = false; // if false, amounts are rounded down
    Ref<Express::CompiledExpression<Context, FixedPointNumber>> _getAmount;
};

} // namespace Brackwen::Sim::Proto
