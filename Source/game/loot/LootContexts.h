#pragma once
// The contexts for which loot tables are rolled. Most tables use a MetaSimContext, which draws from the player's
// simulation. Features derive from it to add values that the expressions in their tables can use.
#include "core/numbers/FixedPointNumber.h"
#include "game/MetaSimContext.h"

namespace Brackwen::Sim::Proto {

class ILootTableContext : public IRandomContext {
public:
    static void Describe(DescriptionOf<ILootTableContext>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Draws from a random source of its own.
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

// For tables that need nothing but random numbers, which come from the player's simulation.
class LootMetaSimContext final : public Object, public ILootTableContext {
public:
    explicit LootMetaSimContext(Ref<MetaSimulation> sim = {}) : _sim(std::move(sim)) {}
    static void Describe(DescriptionOf<LootMetaSimContext>& type);

    Ref<IRandomNumberGenerator> Random() const override;

private:
    Ref<MetaSimulation> _sim;
};

// For the tables of the daily rewards and the time bonus.
class DailyRewardsContext final : public LootAccumulationContext {
public:
    using LootAccumulationContext::LootAccumulationContext;
    static void Describe(DescriptionOf<DailyRewardsContext>& type);

    int32_t RequestLevel = 0, StarLevelChipsBonus = 0;
    FixedPointNumber StreakMultiplier = FixedPointNumber::One;
};

} // namespace Brackwen::Sim::Meta
