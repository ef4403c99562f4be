#pragma once
// Contexts for rolling loot tables. Most tables use a MetaSimContext, whose random numbers come from the player's
// simulation. Features derive classes from MetaSimContext to provide values to the expressions in their tables.
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Proto {

class ILootTableContext : public IRandomContext {
public:
    static void Describe(DescriptionOf<ILootTableContext>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Uses the given random number generator instead of the simulation's.
class LootAccumulationContext : public MetaSimContext {
public:
    explicit LootAccumulationContext(Ref<MetaSimulation> sim = {}, Ref<IRandomNumberGenerator> random = {})
        : MetaSimContext(std::move(sim)), _random(std::move(random)) {}
    static void Describe(DescriptionOf<LootAccumulationContext>& type);

    Ref<IRandomNumberGenerator> Random() const override { return _random; }
    void SetRandom(Ref<IRandomNumberGenerator> random) { _random = std::move(random); }

private:
    Ref<IRandomNumberGenerator> _random;
};

// For tables that only need random numbers from the player's simulation.
class LootMetaSimContext final : public Object, public ILootTableContext {
public:
    explicit LootMetaSimContext(Ref<MetaSimulation> sim = {}) : _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<LootMetaSimContext>& type);

    Ref<IRandomNumberGenerator> Random() const override;

private:
    Ref<MetaSimulation> _sim;
};

// For the loot tables of daily rewards and the time bonus.
class DailyRewardsContext final : public LootAccumulationContext {
public:
    using LootAccumulationContext::LootAccumulationContext;
    static void Describe(DescriptionOf<DailyRewardsContext>& type);

    int32_t RequestLevel = 0, StarLevelChipsBonus = 0;
    FixedPointNumber StreakMultiplier = FixedPointNumber::One;
};

} // namespace Brackwen::Sim::Meta
