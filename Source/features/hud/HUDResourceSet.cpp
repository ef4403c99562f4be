#include "features/hud/HUDResourceSet.h"

#include "game/loot/providers/LootProvider.h"
#include "game/resources/ResourceInventory.h"
#include "session/commands/HolographicBindings.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

void InventoryBasedHUDResourceSet::Describe(DescriptionOf<InventoryBasedHUDResourceSet>&) {}

void HUDResourceSets::Describe(DescriptionOf<HUDResourceSets>& type) {
    type.Constructor<>();
    type.Injects(&HUDResourceSets::_container);
}

Ref<Object> HUDResourceSets::CreateResourceSet(const std::vector<int32_t>& resourceProtoIds) {
    const Ref<Container> services = _container.Lock();
    if (!services->Has<ISimulationProvider<MetaSimulation>>() ||
        !services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim())
        return nullptr;
    return New<InventoryBasedHUDResourceSet>(services, resourceProtoIds);
}

InventoryBasedHUDResourceSet::InventoryBasedHUDResourceSet(const Ref<Container>& services,
                                                           const std::vector<int32_t>& resourceProtoIds)
    : _services(services), _player(services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim()) {
    Fill(resourceProtoIds);
    _subscriber.SubscribeGlobal(
        _player->EventDispatcher(),
        {this, [](InventoryBasedHUDResourceSet& self, const LootProviderCollectedEvent& collected) {
             for (const GeneratedLoot& loot : collected.Loot)
                 for (const Ref<ModelBase>& model : self.Models)
                     if (const auto resource = model.Cast<ResourceModel>();
                         loot.Type == LootType::Resource && resource->Value()->GetProtoId() == loot.Proto.ProtoID())
                         resource->Update();
         }});
}

std::vector<int32_t> InventoryBasedHUDResourceSet::ResourceProtoIDs() const {
    std::vector<int32_t> ids;
    for (const Ref<ModelBase>& model : Models) ids.push_back(model.Cast<ResourceModel>()->Value()->GetProtoId());
    return ids;
}

void InventoryBasedHUDResourceSet::SetResourceProtoIDs(const std::vector<int32_t>& ids) {
    Fill(ids);
    ResourceSetChanged.Raise();
}

void InventoryBasedHUDResourceSet::Fill(const std::vector<int32_t>& ids) {
    Models.clear();
    const Ref<Container> services = _services.Lock();
    for (const int32_t id : ids) {
        const auto resource = _player->Resources()->Find(id);
        const auto isListed = [&](const Ref<ModelBase>& model) {
            return model.Cast<ResourceModel>()->Value() == resource;
        };
        if (resource && std::ranges::none_of(Models, isListed))
            Models.push_back(New<ResourceModel>(services, resource));
    }
}

void InventoryBasedHUDResourceSet::OnDisplayedOnHUD() {
    for (const Ref<ModelBase>& model : Models) {
        const auto shown = model.Cast<ResourceModel>();
        SetupHolographicBinding(
            shown->Value()->OnChange(), _player->Resources(),
            WeakAction<int32_t>(shown->Owned->Current,
                                [](PrimitiveModel& current, int32_t amount) { current.SetUntyped(amount); }),
            _hiddenToken);
    }
}

} // namespace Brackwen::Client
