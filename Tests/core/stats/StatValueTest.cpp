#include "core/conversion/TypeUtil.h"
#include "core/stats/ClampedValue.h"
#include "core/stats/ModifiedStat.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

constexpr EAccumulatorOp cAdd[] = {EAccumulatorOp::Add};

TEST(StatValue, ConvertsToItsCurrentNumber) {
    const FixedPointNumber low(0), high(10), number(2.75);
    const auto accumulated = New<FAccumulated>();
    accumulated->Accumulate(number);
    const auto prioritized = New<FPrioritizedValue>();
    prioritized->Prioritize(number, 1);
    const Value fixed[] = {
        New<FClamped>(low, high, number),
        accumulated,
        New<FModified>(number, cAdd),
        New<FModifiedStat>(low, high, number, cAdd),
        New<FPoolStat>(low, high, number, cAdd),
        prioritized,
    };
    for (const Value& stat : fixed) {
        SCOPED_TRACE(stat.GetType().FullName());
        EXPECT_EQ(TypeExtensions::TypeUtil::Convert<FixedPointNumber>(stat), number);
        EXPECT_EQ(TypeExtensions::TypeUtil::Convert<int32_t>(stat), 2);
    }

    const auto sum = New<IAccumulated>();
    sum->Accumulate(7);
    const auto proposal = New<IPrioritizedValue>();
    proposal->Prioritize(7, 1);
    const Value integers[] = {
        New<IClamped>(0, 10, 7),        sum,      New<IModified>(7, cAdd), New<IModifiedStat>(0, 10, 7, cAdd),
        New<IPoolStat>(0, 10, 7, cAdd), proposal,
    };
    for (const Value& stat : integers) {
        SCOPED_TRACE(stat.GetType().FullName());
        EXPECT_EQ(TypeExtensions::TypeUtil::Convert<int64_t>(stat), 7);
        EXPECT_FALSE(TypeExtensions::TypeUtil::TryConvert<FixedPointNumber>(stat));
    }
}

} // namespace
} // namespace Qz::Core::Math
