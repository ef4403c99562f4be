#include "game/resources/ResourceInventory.h"

#include "game/HardCodedProtoIDs.h"

namespace Brackwen::Sim::Meta {

namespace Resources = HardCodedProtoIDs::Resources;

void ResourceInventory::Describe(DescriptionOf<ResourceInventory>& type) {
    DescribeStacks(type);
    type.Property("Chips", &ResourceInventory::Chips);
    type.Property("LP", &ResourceInventory::LP);
    type.Property("SweepstakeEntries", &ResourceInventory::SweepstakeEntries);
    type.Property("HasMetagameResources", &ResourceInventory::HasMetagameResources);
}

const Ref<Resource>& ResourceInventory::Chips() const { return At(Resources::Chips); }
const Ref<Resource>& ResourceInventory::LP() const { return At(Resources::LP); }
const Ref<Resource>& ResourceInventory::SweepstakeEntries() const { return At(Resources::SweepstakeEntries); }
bool ResourceInventory::HasMetagameResources() const { return At(Resources::Vouchers)->Current() > 0; }

} // namespace Brackwen::Sim::Meta
