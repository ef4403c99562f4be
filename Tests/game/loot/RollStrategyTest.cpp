#include "game/loot/RollStrategy.h"

#include "simulation/random/LCGRandomAdapter.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::RandomTables {
namespace {

using testing::ElementsAreArray;
using enum RollStrategies;

constexpr auto cQuarter = FixedPointNumber::CreateRaw(FixedPointNumber::OneL / 4);
constexpr auto cHalf = FixedPointNumber::OneHalf, cZero = FixedPointNumber::Zero, cOne = FixedPointNumber::One;

std::vector<int32_t> Select(RollPlan plan, const Ref<IRandomNumberGenerator>& random) {
    const Ref<IRollStrategy> roll = New<DefaultRollStrategyFactory>()->Create(std::move(plan), random);
    std::vector<int32_t> selected;
    for (int32_t index = roll->SelectNext(); index >= 0; index = roll->SelectNext()) selected.push_back(index);
    EXPECT_EQ(roll->SelectNext(), -1);
    return selected;
}

RollPlan WeightedPlan(int32_t numRolls, bool isUnique) {
    return {Weighted, numRolls, isUnique, cOne, {{0, 3}, {2, 1}, {3, 2}, {5, 10}}};
}
RollPlan Ranged(RollStrategies strategy, int32_t numRolls, bool isUnique, std::vector<RollPlan::Entry> entries) {
    return {strategy, numRolls, isUnique, cOne, std::move(entries)};
}

// The selected indexes determine what players receive, and the generator's state determines the next selection. Neither
// may ever change.
TEST(RollStrategyTest, SelectsTheSameFromTheSameSeed) {
    const struct {
        const char* name;
        RollPlan plan;
        std::vector<int32_t> selected;
        int64_t state;
    } cCases[] = {
        {"weighted", WeightedPlan(6, false), {0, 5, 0, 5, 3, 5}, -4377392071628292872},
        {"weighted, unique", WeightedPlan(6, true), {0, 5, 2, 3}, 6208213032681098766},
        {"a roll for each entry",
         Ranged(RangedRollPerEntry, 6, false, {{0, 1, cZero, cQuarter}, {1, 1, cZero, cOne}}),
         {1, 1, 1, 1, 0, 1, 1},
         4637486758598996886},
        {"a roll for each entry, unique",
         Ranged(RangedRollPerEntry, 6, true, {{0, 1, cZero, cQuarter}, {1, 1, cZero, cOne}, {2, 1, cHalf, cOne}}),
         {2, 1},
         -4438367613579676878},
        {"a single roll",
         Ranged(RangedSingleRoll, 6, false, {{0, 1, cZero, cHalf}, {1, 1, cQuarter, cHalf + cQuarter}}),
         {1, 1, 0, 1, 1},
         -4377392071628292872},
        {"a single roll, unique",
         Ranged(RangedSingleRoll, 6, true,
                {{0, 1, cZero, cHalf}, {1, 1, cQuarter, cHalf + cQuarter}, {2, 1, cZero, cOne}}),
         {2, 1, 0},
         -8280648616186573081},
        {"select all", {SelectAll, 2, false, cOne, {{0}, {2}}}, {0, 2, 0, 2}, 42},
        {"no entries", {Weighted, 5, false, cOne, {}}, {}, 42},
        {"negative number of rolls", WeightedPlan(-1, false), {}, 42},
    };
    for (const auto& [name, plan, selected, state] : cCases) {
        const auto random = New<LCGRandomAdapter>(New<LCGRandom>(42));
        EXPECT_THAT(Select(plan, random), ElementsAreArray(selected)) << name;
        EXPECT_EQ(random->PeekCurrent(), state) << name;
    }
}

TEST(RollStrategyTest, InvalidRollPlansThrow) {
    const auto random = New<LCGRandomAdapter>(New<LCGRandom>(42));
    EXPECT_THROW(Select({SelectAll, -1, false, cOne, {{0}}}, random), ArgumentOutOfRangeException);
    EXPECT_THROW(Select({Weighted, 1, false, cOne, {{0, INT32_MAX}, {1, 1}}}, random), OverflowException);
    EXPECT_THROW(Select({RangedSingleRoll, 1, false, FixedPointNumber::NegativeOne, {{0}}}, random),
                 InvalidOperationException);
}

} // namespace
} // namespace Brackwen::Sim::RandomTables
