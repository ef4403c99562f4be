#pragma once
// All of the player's resources.
//
//     sim->Resources()->Chips()->Current()
//     sim->Resources()->At(HardCodedProtoIDs::Resources::Vouchers)->Credit(1);
//     const int32_t added = sim->Resources()->Add(proto, 30, true);             // up to the soft limit
#include "game/resources/StackInventory.h"

namespace Brackwen::Sim::Meta {

class ResourceInventory final : public StackInventory<Proto::ProtoResource> {
public:
    using StackInventory::StackInventory;
    static void Describe(DescriptionOf<ResourceInventory>& type);

    const Ref<Resource>& Chips() const;
    const Ref<Resource>& LP() const;
    const Ref<Resource>& SweepstakeEntries() const;
    bool HasMetagameResources() const;
};

} // namespace Brackwen::Sim::Meta
