#pragma once
// Chests with rewards. A chest that the player wins in a round is opened immediately: the player receives its rewards,
// but not the chest itself. The rewards stay in PendingLootContainers until the client has shown them.
//
//     "loot_containers": {"gold": {"friendly_name": "Golden chest", "rewards": {…}, "time_to_complete": "4h"}}
//
//     sim->PendingLootContainers.push_back(loot);
//     sim->LootContainerInventory()->At(gold->ProtoID())->Current()
//
// Other chests are opened over time, in the slots of LootContainerManager.h.
#include "game/MetaSimContext.h"
#include "game/commands/SimCommand.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/StackInventory.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Proto {

class ProtoLootContainer final : public ProtoResource {
public:
    static void Describe(DescriptionOf<ProtoLootContainer>& type);
    void Validate(IValidationServices& services) override;

    Ref<LootTable<IZidorSimBetContext>> Rewards;
    Ref<Express::CompiledExpression<MetaSimContext, TimeSpan>> TimeToComplete;
    Ref<LocalizedString> ReadyToCollectTitle, ReadyToCollectMessage; // the texts of the notification
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct LootContainerGrantedEvent {
    ProtoRef<ProtoLootContainer> Proto;
    int32_t Amount = 0, UnclaimedAmount = 0; // the amount granted, and the amount above the limit
    int32_t Balance = 0;

    static void Describe(DescriptionOf<LootContainerGrantedEvent>& type);
};

class LootContainerInventory final : public StackInventory<ProtoLootContainer> {
public:
    using StackInventory::StackInventory;
    static void Describe(DescriptionOf<LootContainerInventory>& type);

    bool HasAnyLootContainers() const;
    int32_t Add(const ProtoRef<ProtoLootContainer>& container, int32_t amount, bool honorSoftCap); // publishes an event
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class ClearPendingLootContainersCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClearPendingLootContainersCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
