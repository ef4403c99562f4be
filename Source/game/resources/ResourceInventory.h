#pragma once
// All resources of the player.
//
//     sim->Resources()->Chips()->Current()
//     sim->Resources()->At(HardCodedProtoIDs::Resources::Vouchers)->Credit(1);
//     const int32_t added = sim->Resources()->Add(proto, 30, true);             // up to the soft limit
#include "game/resources/Resource.h"
#include "game/resources/StaticInventory.h"

namespace Brackwen::Sim::Meta {

class ResourceInventory final : public StaticInventory<Proto::ProtoResource, Resource> {
public:
    using Protos = ProtoCollection<Proto::ProtoResource>;

    ResourceInventory() = default; // to be loaded
    explicit ResourceInventory(const Ref<Protos>& protoResources) : _protoResourcesRef(protoResources) {}
    static void Describe(DescriptionOf<ResourceInventory>& type);

    // Brings the resources in line with the content: for a new player, once the inventory belongs to his simulation,
    // and whenever he gets other content. The server does so at each load.
    void InitializeIndex();
    void StartSession();

    // In expressions: Sim.Resources[@p{resources.gold}]
    const Ref<Resource>& Item(const Ref<Proto::ProtoResource>& proto) const { return At(proto->ProtoID()); }
    const Ref<Resource>& Chips() const;
    const Ref<Resource>& LP() const;
    const Ref<Resource>& SweepstakeEntries() const;
    bool HasMetagameResources() const;

protected:
    Ref<Resource> CreateItem(const Ref<Proto::ProtoResource>& key) override {
        return New<Resource>(*this, key, key->InitialStackCount);
    }

private:
    ProtoRef<Protos> _protoResourcesRef;
};

} // namespace Brackwen::Sim::Meta
