#include "core/random/LCGRandom.h"

#include "runtime/types/Members.h"

#include <gtest/gtest.h>
#include <map>

namespace Qz::Core {
namespace {

using Math::FixedPointNumber;

TEST(LCGRandom, SameSeedGivesTheSameNumbers) {
    Ref<LCGRandom> random = New<LCGRandom>(0);
    EXPECT_EQ(random->Int(), 0);
    EXPECT_EQ(random->CurrentSeed(), 12820163);
    EXPECT_EQ(random->Int(), 3404820);
    EXPECT_EQ(random->PeekCurrent(), 14623594379972218);

    Ref<LCGRandom> follower = New<LCGRandom>(random->CurrentSeed());
    EXPECT_EQ(follower->Long(), random->Long());
}

// Returns a generator whose next state is `state`. Its seed is 0, so only the offset matters.
Ref<LCGRandom> GeneratorBefore(int64_t state) { return New<LCGRandom>(0, 1, state); }

TEST(LCGRandom, StaysWithinTheLimitsOfEachRange) {
    struct {
        int64_t state;
        int32_t from5To5, from0To1, from1To6;
        float single;
        double real;
        int64_t fraction, between; // raw values; `between` is a random number from 3 to 10
    } cases[] = {
        {0, 5, 0, 1, 0, 0, 0, 3},
        {0x7FFFFFFFFFFFFFFF, 5, 1, 6, 1, 1, 0x3FFFFFFF, 3},
        {-1, 5, 1, 6, 1, 1, 0x3FFFFFFF, 3},
        {int64_t{0x40000000} << 32 | 0xC0000001, 5, 1, 4, 0.5f, 1073741824 / 2147483647.0, 1, 4},
        {int64_t{0x7FFFFFBF} << 32, 5, 1, 6, 0x1.fffffep-1f, 2147483583 / 2147483647.0, 0, 3},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.state);
        EXPECT_EQ(GeneratorBefore(each.state)->Range(5, 5), each.from5To5);
        EXPECT_EQ(GeneratorBefore(each.state)->Range(0, 1), each.from0To1);
        EXPECT_EQ(GeneratorBefore(each.state)->Range(1, 6), each.from1To6);
        EXPECT_EQ(GeneratorBefore(each.state)->Float(), each.single);
        EXPECT_EQ(GeneratorBefore(each.state)->Double(), each.real);
        EXPECT_EQ(GeneratorBefore(each.state)->FixedPointNumber().Raw(), each.fraction);
        const auto between =
            GeneratorBefore(each.state)->Range(FixedPointNumber::CreateRaw(3), FixedPointNumber::CreateRaw(10));
        EXPECT_EQ(between.Raw(), each.between);
    }

    Ref<LCGRandom> random = New<LCGRandom>(0);
    EXPECT_EQ(random->Range(FixedPointNumber::One, FixedPointNumber::One), FixedPointNumber::One);
    EXPECT_EQ(random->CurrentSeed(), 12820163); // the generator still advances
}

TEST(LCGRandom, CreatesSeedsThatLeadToAllResults) {
    EXPECT_EQ(LCGRandom::CreateSeed(5), 21474836480);
    EXPECT_EQ(LCGRandom::CreateSeed(-5), 21474836479);
    EXPECT_EQ(LCGRandom::CreateSeed(21474836479), -4294967292);

    // Seeds that are created at the same time must lead to all possible results, no matter which function is called
    // first.
    std::map<int32_t, int32_t> byRange, byShare;
    for (int32_t player = 0; player < 2000; ++player) {
        ++byRange[LCGRandom(LCGRandom::NewSeed()).Range(0, 9)];
        ++byShare[(LCGRandom(LCGRandom::NewSeed()).FixedPointNumber() * 10).ToInt()];
    }
    for (int32_t result = 0; result < 10; ++result) {
        EXPECT_GT(byRange[result], 100);
        EXPECT_GT(byShare[result], 100);
    }
}

TEST(LCGRandom, CanBeStored) {
    Ref<LCGRandom> random = New<LCGRandom>(7, 8, 9);
    const Type& type = random->GetType();
    EXPECT_EQ(type.FullName(), "Qz.Core.LCGRandom");
    EXPECT_EQ(type.FindField("_currentSeed")->Read(*random).As<int64_t>(), 7);
    EXPECT_EQ(type.FindField("_scalar")->Read(*random).As<int64_t>(), 8);
    EXPECT_EQ(type.FindField("_offset")->Read(*random).As<int64_t>(), 9);
}

} // namespace
} // namespace Qz::Core
