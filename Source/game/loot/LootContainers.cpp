#include "game/loot/LootContainers.h"

#include "game/MetaSimulation.h"
#include "game/loot/PrizeBoxes.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoLootContainer, Category("loot_containers").Base<ProtoResource>(),
           QZ_KEY(Rewards, "rewards").Validated(), QZ_KEY(TimeToComplete, "time_to_complete"),
           QZ_KEY(ReadyToCollectTitle, "ready_to_collect_title"),
           QZ_KEY(ReadyToCollectMessage, "ready_to_collect_message"))

void ProtoLootContainer::Validate(IValidationServices& services) {
    ProtoResource::Validate(services);
    if (!Rewards) services.RecordError(Format("LootContainer '{0}' must have rewards.", ProtoPath()));
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

QZ_RECORD(LootContainerGrantedEvent, Proto, Amount, UnclaimedAmount, Balance)

void LootContainerInventory::Describe(DescriptionOf<LootContainerInventory>& type) {
    DescribeStacks(type);
    type.Method("HasAnyLootContainers", &LootContainerInventory::HasAnyLootContainers);
}

bool LootContainerInventory::HasAnyLootContainers() const {
    return std::ranges::any_of(*this, [](const auto& container) { return container.second->StackCount() > 0; });
}

int32_t LootContainerInventory::Add(const ProtoRef<ProtoLootContainer>& container, int32_t amount, bool honorSoftCap) {
    const int32_t added = StackInventory::Add(container, amount, honorSoftCap);
    Sim()->Publish(LootContainerGrantedEvent{container, added, amount - added, At(container.ProtoID())->StackCount()});
    return added;
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(ClearPendingLootContainersCmd, "meta_sim_commands.clear_pending_loot_containers")
void ClearPendingLootContainersCmd::Apply(MetaSimulation& sim) const {
    sim.PendingLootContainers.clear();
    AddUnopenedPrizeBoxesToPending(sim); // the player may have seen these boxes, but still has to open them
}

} // namespace Brackwen::Sim::Meta::Commands
