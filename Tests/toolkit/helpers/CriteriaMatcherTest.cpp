#include "toolkit/helpers/CriteriaMatcher.h"

#include <gmock/gmock.h>

namespace Qz::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;

// A value meets criterion i if its bit i is set.
template<class Weight> void AddCriteria(CriteriaMatcher<uint32_t, Weight>& matcher, std::vector<Weight> weights) {
    for (uint32_t i = 0; i < weights.size(); ++i)
        matcher.Add([i](uint32_t value) { return (value >> i & 1) != 0; }, weights[i]);
}

TEST(CriteriaMatcher, FindsTheHeaviestCombination) {
    const struct {
        std::vector<int32_t> weights;
        std::vector<uint32_t> values;
        uint32_t best;
        std::vector<std::pair<uint32_t, int32_t>> largest;
    } cases[] = {
        {{1, 10, 5}, {0b011, 0b010, 0b100}, 0b111, {{0b111, 16}}},
        {{1, 10, -5}, {0b011, 0b100}, 0b010, {{0b101, -4}, {0b110, 5}}},
        {{3, 0, 3}, {0b101}, 0b001, {{0b001, 3}, {0b100, 3}}},
        {{1, 1}, {0b01, 0b01}, 0b01, {{0b01, 1}}},
        {{1, 0}, {0b01, 0b10}, 0b11, {{0b11, 1}}}, // if two sets have the same weight, the larger one wins
        {{1}, {0, 0}, 0, {}},
        {{}, {1}, 0, {}},
    };
    for (const auto& [weights, values, best, largest] : cases) {
        auto matcher = Criteria::CreateMatcher<uint32_t, int32_t>();
        AddCriteria(matcher, weights);
        for (int32_t round = 0; round < 2; ++round) { // the second call returns the same results
            std::vector<std::pair<uint32_t, int32_t>> returned;
            const auto add = [&](auto indexes, int32_t weight) { returned.emplace_back(indexes.Value(), weight); };
            EXPECT_EQ(matcher.GetBestMatch(values, add).Value(), best);
            EXPECT_EQ(returned, largest);
        }
    }
}

TEST(CriteriaMatcher, EachCriterionNeedsADifferentValue) {
    auto matcher = Criteria::CreateMatcher<uint32_t>();
    EXPECT_TRUE(matcher.All(std::vector<uint32_t>()));
    AddCriteria(matcher, {0, 0});
    EXPECT_FALSE(matcher.All(std::vector<uint32_t>{0b11}));
    EXPECT_TRUE(matcher.All(std::vector<uint32_t>{0b11, 0b01}));
    matcher.Clear();
    AddCriteria(matcher, std::vector<int32_t>(32));
    EXPECT_THROW(matcher.Add([](uint32_t) { return true; }), InvalidOperationException);
    std::vector<uint32_t> each;
    for (uint32_t i = 0; i < 32; ++i) each.push_back(1u << i);
    EXPECT_TRUE(matcher.All(each));
}

} // namespace
} // namespace Qz::Core
