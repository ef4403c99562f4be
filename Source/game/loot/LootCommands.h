#pragma once
// Commands that grant a given amount of a resource or other loot.
#include "game/commands/SimCommand.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Meta::Commands {

// Grants the client's bonus for players who are low on chips.
class IncreaseChipsCmd final : public MetaCommand {
public:
    explicit IncreaseChipsCmd(int32_t increaseAmount = 0) : IncreaseAmount(increaseAmount) {}
    static void Describe(DescriptionOf<IncreaseChipsCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t IncreaseAmount;
};

class IncreaseSweepstakeEntryCmd final : public MetaCommand {
public:
    explicit IncreaseSweepstakeEntryCmd(int32_t increaseAmount = 0) : IncreaseAmount(increaseAmount) {}
    static void Describe(DescriptionOf<IncreaseSweepstakeEntryCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t IncreaseAmount;
};

// Loot for DEBUG_GenerateLootCmd. It may exceed the soft limit of its resource, unless HonorSoftCap is set.
struct LootDescriptor {
    GeneratedLoot Loot;
    bool HonorSoftCap = false;
    static void Describe(DescriptionOf<LootDescriptor>& type);
};

class DEBUG_GenerateLootCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_GenerateLootCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::vector<LootDescriptor> LootDescriptors;
};

} // namespace Brackwen::Sim::Meta::Commands
