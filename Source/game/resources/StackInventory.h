#pragma once
// An inventory for one kind of countable item, such as resources, powerups or loot containers. Each amount is a
// Resource. `TProto` must derive from ProtoResource.
//
//     class PowerupInventory final : public StackInventory<ProtoPowerup> {
//     public:
//         using StackInventory::StackInventory;
//         static void Describe(DescriptionOf<PowerupInventory>& type);                    // { DescribeStacks(type); }
//     };
//     sim->SetPowerups(New<PowerupInventory>(content->CreateProtoRef<PowerupInventory::Protos>(collectionID)));
//     sim->Powerups()->InitializeIndex();
#include "content/IProtoResolver.h"
#include "game/resources/Resource.h"
#include "game/resources/StaticInventory.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim::Meta {

template<class TProto> class StackInventory : public StaticInventory<TProto, Resource> {
public:
    using Protos = ProtoCollection<TProto>;

    StackInventory() = default; // for deserialization
    explicit StackInventory(ProtoRef<Protos> protos) : _protosRef(std::move(protos)) {}

    // Updates the stacks to match the content. Called automatically after deserialization. Must be called explicitly
    // for a new player, after the inventory is added to the simulation, and whenever the player's content changes.
    void InitializeIndex() {
        const Ref<Protos> protos = TryResolve(this->Sim(), _protosRef).Proto();
        if (!protos) return;
        for (const auto& [protoID, stack] : *this)
            if (!protos->ContainsKey(protoID)) _absentAmounts[protoID] = stack->StackCount();
        this->BuildIndex(*protos);
    }
    void StartSession() {
        InitializeIndex();
        for (const auto& [protoID, stack] : *this) stack->StartSession();
    }

    // Used by expressions such as Sim.Resources[@p{resources.gold}].
    const Ref<Resource>& Item(const Ref<TProto>& proto) const { return this->At(proto->ProtoID()); }

protected:
    template<class TSelf> static void DescribeStacks(DescriptionOf<TSelf>& type) {
        type.template Base<SimObject>();
        type.Mark(Serialization::SerializedType().PostDeserializeRoot(&TSelf::InitializeIndex));
        type.template Constructor<>();
        type.Field("_protosRef", &TSelf::_protosRef).Mark(Serialization::SerializedField());
        type.Field("_itemMap", &TSelf::_itemMap).Mark(Serialization::SerializedField());
        type.Field("_absentAmounts", &TSelf::_absentAmounts).Mark(Serialization::SerializedField());
        type.Property("Item", &TSelf::Item);
    }

    Ref<Resource> CreateItem(const Ref<TProto>& key) override {
        const int32_t* const absent = _absentAmounts.Find(key->ProtoID());
        const auto stack = New<Resource>(*this, key, absent ? *absent : key->InitialStackCount);
        _absentAmounts.Remove(key->ProtoID());
        return stack;
    }

private:
    ProtoRef<Protos> _protosRef;
    // Amounts of items that are currently missing from the content, by id. A patch may be missing or broken
    // temporarily, so the amounts are restored when the items return.
    Dictionary<int32_t, int32_t> _absentAmounts;
};

} // namespace Brackwen::Sim::Meta
