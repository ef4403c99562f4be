#pragma once
// Selects entries of a random table, and returns their indices. Each entry is selected when it is requested.
//
//     const Ref<IRollStrategy> roll = factory->Create(std::move(plan), context->Random());
//     for (int32_t index = roll->SelectNext(); index >= 0; index = roll->SelectNext()) …
//
// The order and number of the random numbers used must not change, because they determine what players win, and the
// server has to reproduce the result.
#include "content/Names.h"
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <vector>

namespace Brackwen::Sim::RandomTables {

enum class RollStrategies : int32_t {
    Undefined,
    SelectAll,          // selects every entry
    RangedRollPerEntry, // picks a random number per entry, and selects the entry if its range contains the number
    RangedSingleRoll,   // picks one random number, and selects all entries whose ranges contain it
    Weighted,           // selects one entry at random, by weight
};
void Describe(DescriptionOf<RollStrategies>& type);

constexpr bool IsRanged(RollStrategies strategy) {
    return strategy == RollStrategies::RangedRollPerEntry || strategy == RollStrategies::RangedSingleRoll;
}

// The parameters of a roll: the values of the table's expressions, evaluated for a context.
struct RollPlan {
    struct Entry {
        int32_t index = 0; // the entry's index in the table
        int32_t weight = 1;
        FixedPointNumber minRange, maxRange; // maxRange is exclusive
    };

    RollStrategies strategy = RollStrategies::Undefined;
    int32_t numRolls = 1;
    bool selectsUniqueEntries = false; // whether each entry can be selected only once
    FixedPointNumber upperRangeBound = FixedPointNumber::One;
    std::vector<Entry> entries; // the selectable entries, in table order
};

class IRollStrategy {
public:
    virtual ~IRollStrategy() = default;
    virtual int32_t SelectNext() = 0; // returns the index of an entry, or -1 once the roll is over
};

class IRollStrategyFactory {
public:
    virtual ~IRollStrategyFactory() = default;
    virtual Ref<IRollStrategy> Create(RollPlan plan, const Ref<IRandomNumberGenerator>& random) const = 0;
};

class DefaultRollStrategyFactory final : public Object, public IRollStrategyFactory {
public:
    static void Describe(DescriptionOf<DefaultRollStrategyFactory>& type);
    static const Ref<IRollStrategyFactory>& Singleton();

    Ref<IRollStrategy> Create(RollPlan plan, const Ref<IRandomNumberGenerator>& random) const override;
};

} // namespace Brackwen::Sim::RandomTables
