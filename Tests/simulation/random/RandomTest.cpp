#include "simulation/SimFixtures.h"
#include "simulation/random/EngineRandomNumberGenerator.h"
#include "simulation/random/RandomPicks.h"

#include <set>

using namespace Qz;
using namespace Qz::DeferredSim;
using Core::Math::FixedPointNumber;
using testing::ElementsAre;

namespace {

// Returns the given numbers in order, and records the requested ranges.
class ScriptedRandom : public Object, public IRandomNumberGenerator {
public:
    explicit ScriptedRandom(std::vector<int32_t> numbers_) : numbers(std::move(numbers_)) {}
    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override { return 0; }
    FixedPointNumber GenerateCanonical() override { return {}; }
    FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber) override { return lower; }
    int64_t Long() override { return 0; }
    int32_t Range(int32_t lower, int32_t upper) override {
        ranges.emplace_back(lower, upper);
        return numbers[ranges.size() - 1];
    }
    std::vector<int32_t> numbers;
    std::vector<std::pair<int32_t, int32_t>> ranges;
};

} // namespace

TEST(Random, ThrowsUnlessTheSimulationIsProcessing) {
    Ref<FrameSim> sim = New<FrameSim>();
    sim->SetRandom(New<LCGRandomAdapter>(New<Core::LCGRandom>(5)));
    const Ref<IRandomNumberGenerator>& random = sim->Random();
    const FixedPointNumber two(2), three(3);
    EXPECT_THROW(random->Range(1, 6), InvalidOperationException);
    EXPECT_THROW(random->Long(), InvalidOperationException);
    EXPECT_THROW(random->GenerateCanonical(), InvalidOperationException);
    EXPECT_THROW(random->RangeCanonical(two, three), InvalidOperationException);
    EXPECT_EQ(random->PeekCurrent(), 5);
    sim->Process([&] {
        EXPECT_EQ(random->RangeCanonical(two, two), two);
        EXPECT_NE(random->PeekCurrent(), 5);
        EXPECT_THROW(random->Range(three, two), InvalidOperationException);
        EXPECT_THROW(random->Range(two, FixedPointNumber::MaxValue), OverflowException);
    });
}

TEST(Random, ShuffleDrawsOncePerElementExceptTheLast) {
    std::vector<char> letters{'a', 'b', 'c', 'd'};
    ScriptedRandom random({2, 1, 3});
    Shuffle(random, letters);
    EXPECT_THAT(random.ranges, ElementsAre(std::pair(0, 3), std::pair(1, 3), std::pair(2, 3)));
    EXPECT_THAT(letters, ElementsAre('c', 'b', 'd', 'a'));
    letters.resize(1);
    Shuffle(random, letters);
    EXPECT_EQ(random.ranges.size(), 3);
}

TEST(Random, PicksByWeight) {
    struct Case {
        std::vector<int32_t> weights;
        int32_t drawn;
        int32_t index;
    } cases[] = {{{0, 5, 0}, 1, 1}, {{0, 5, 0}, 5, 1}, {{2, 3}, 2, 0}, {{2, 3}, 3, 1}, {{0, 0}, 1, -1}};
    const auto weightOf = [](int32_t weight) { return weight; };
    for (const Case& c : cases) {
        ScriptedRandom random({c.drawn});
        EXPECT_EQ(QzUtils::RandomIndexByWeight(c.weights, random, weightOf), c.index);
        EXPECT_EQ(random.ranges.size(), 1);
        ScriptedRandom again({c.drawn});
        const int32_t* picked = QzUtils::PickRandom(c.weights, again, weightOf);
        EXPECT_EQ(picked, c.index < 0 ? nullptr : &c.weights[c.index]);
    }
    ScriptedRandom random({});
    EXPECT_EQ(QzUtils::PickRandom(std::vector<int32_t>(), random, weightOf), nullptr);
    EXPECT_THROW(QzUtils::RandomIndexByWeight(std::vector{INT32_MAX, 1}, random, weightOf), OverflowException);
}

TEST(Random, EngineGeneratorStaysWithinBounds) {
    IRandomNumberGenerator& random = *DeferredClient::EngineRandomNumberGenerator::Singleton();
    std::set<int32_t> seen;
    for (int32_t i = 0; i < 1000; ++i) {
        seen.insert(random.Range(-1, 2));
        const FixedPointNumber canonical = random.GenerateCanonical();
        EXPECT_TRUE(canonical >= 0 && canonical < 1);
    }
    EXPECT_THAT(seen, ElementsAre(-1, 0, 1, 2));
    EXPECT_THROW(random.PeekCurrent(), NotSupportedException);
}
