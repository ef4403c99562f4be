#pragma once
// Selects entries of a random table in one roll, and returns their indices. Each is drawn when it is requested.
//
//     const Ref<IRollStrategy> roll = factory->Create(std::move(plan), context->Random());
//     for (int32_t index = roll->SelectNext(); index >= 0; index = roll->SelectNext()) …
//
// The order and number of the draws decide what players win, and the server repeats them: neither may change.
#include "content/Names.h"
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <vector>

namespace Brackwen::Sim::RandomTables {

enum class RollStrategies : int32_t {
    Undefined,
    SelectAll,          // every entry
    RangedRollPerEntry, // each entry whose range holds a number that is drawn for it alone
    RangedSingleRoll,   // all entries whose ranges hold the same drawn number
    Weighted,           // one entry, by weight
};
void Describe(DescriptionOf<RollStrategies>& type);

constexpr bool IsRanged(RollStrategies strategy) {
    return strategy == RollStrategies::RangedRollPerEntry || strategy == RollStrategies::RangedSingleRoll;
}

// A roll as plain numbers: the values of a table's expressions for one context.
struct RollPlan {
    struct Entry {
        int32_t index = 0; // in the table
        int32_t weight = 1;
        FixedPointNumber minRange, maxRange; // maxRange is exclusive
    };

    RollStrategies strategy = RollStrategies::Undefined;
    int32_t numRolls = 1;
    bool selectsUniqueEntries = false; // no entry is selected twice
    FixedPointNumber upperRangeBound = FixedPointNumber::One;
    std::vector<Entry> entries; // the entries that can be selected, in the table's order
};

class IRollStrategy {
public:
    virtual ~IRollStrategy() = default;
    virtual int32_t SelectNext() = 0; // -1 once the roll is over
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
