#include "game/resources/ResourceInventory.h"

#include "content/IProtoResolver.h"
#include "game/HardCodedProtoIDs.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim::Meta {

namespace Resources = Proto::HardCodedProtoIDs::Resources;

void ResourceInventory::Describe(DescriptionOf<ResourceInventory>& type) {
    using Self = ResourceInventory;
    type.Base<SimObject>();
    type.Mark(Serialization::SerializedType().PostDeserializeRoot(&ResourceInventory::InitializeIndex));
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoResourcesRef, _itemMap)
    type.Property("Chips", &ResourceInventory::Chips);
    type.Property("LP", &ResourceInventory::LP);
    type.Property("SweepstakeEntries", &ResourceInventory::SweepstakeEntries);
    type.Property("HasMetagameResources", &ResourceInventory::HasMetagameResources);
    type.Property("Item", &ResourceInventory::Item);
}

void ResourceInventory::InitializeIndex() { BuildIndex(*TryResolve(Sim(), _protoResourcesRef).Proto()); }

void ResourceInventory::StartSession() {
    InitializeIndex();
    for (const auto& [protoID, resource] : *this) resource->StartSession();
}

const Ref<Resource>& ResourceInventory::Chips() const { return At(Resources::Chips); }
const Ref<Resource>& ResourceInventory::LP() const { return At(Resources::LP); }
const Ref<Resource>& ResourceInventory::SweepstakeEntries() const { return At(Resources::SweepstakeEntries); }
bool ResourceInventory::HasMetagameResources() const { return At(Resources::Vouchers)->Current() > 0; }

} // namespace Brackwen::Sim::Meta
