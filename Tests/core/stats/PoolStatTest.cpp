#include "core/stats/PoolStat.h"
#include "core/stats/StatListener.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

constexpr EAccumulatorOp cAdd[] = {EAccumulatorOp::Add};
constexpr int32_t cMax = std::numeric_limits<int32_t>::max(), cMin = std::numeric_limits<int32_t>::min();

TEST(PoolStat, ClampsToTheOldMaximumWhenAModifierIsRemoved) {
    const Ref<IPoolStat> pool = New<IPoolStat>(0, 100, 100, cAdd);
    const auto listener = Listen(pool);
    for (bool full : {true, false}) {
        const Ref<WeakToken> buff = New<WeakToken>();
        pool->AddToAccumulator(0, FixedPointNumber(20), buff, EAdjustAccumulators::Max, true);
        EXPECT_EQ(pool->Max(), 120);
        if (!full) pool->SetCurrent(50);
        listener->TakeReports();
        buff->Invoke();
        EXPECT_EQ(pool->Max(), 100);
        EXPECT_EQ(pool->Current(), full ? 100 : 50);
        EXPECT_EQ(listener->TakeReports(), 1);
    }
}

TEST(PoolStat, GrantsTheGainOfItsMaximumOnRequest) {
    using enum EAdjustAccumulators;
    struct Case {
        int change;
        EAdjustAccumulators which;
        bool grant;
        int min, max, amount, reports;
    };
    const Case cases[] = {
        {20, Max, true, 0, 120, 70, 1},        {20, Max, false, 0, 120, 50, 1}, {-60, Max, true, 0, 40, 50, 1},
        {-60, Max, false, 0, 40, 40, 1},       {60, Min, true, 60, 100, 50, 1}, {60, Min, false, 60, 100, 60, 1},
        {20, MinAndMax, true, 20, 120, 70, 1}, {20, None, true, 0, 100, 50, 0},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(testing::Message() << each.change << " to " << Value(each.which).ToString());
        for (bool byDefault : {false, true}) {
            const Ref<FPoolStat> pool =
                New<FPoolStat>(FixedPointNumber(0), FixedPointNumber(100), FixedPointNumber(50), cAdd);
            const auto listener = Listen(pool);
            pool->GrantRangeChangeQuantitiesDefault = byDefault ? each.grant : !each.grant;
            pool->AddToAccumulator(0, FixedPointNumber(each.change), {}, each.which,
                                   byDefault ? std::nullopt : std::optional(each.grant));
            EXPECT_EQ(pool->Min(), each.min);
            EXPECT_EQ(pool->Max(), each.max);
            EXPECT_EQ(pool->Current(), each.amount);
            EXPECT_EQ(listener->TakeReports(), each.reports);
        }
    }
}

TEST(PoolStat, CreditAndSpendStayWithinTheBounds) {
    const Ref<FPoolStat> pool =
        New<FPoolStat>(FixedPointNumber(-10), FixedPointNumber(100), FixedPointNumber(150), cAdd);
    const auto listener = Listen(pool);
    EXPECT_EQ(pool->GetAmount(), 150);
    pool->Credit(0);
    EXPECT_EQ(pool->GetAmount(), 100);
    EXPECT_EQ(listener->TakeReports(), 1);
    pool->SetCurrent(FixedPointNumber(20));
    EXPECT_TRUE(pool->CanSpend(20));
    EXPECT_FALSE(pool->CanSpend(21));
    pool->Spend(500);
    EXPECT_EQ(pool->Current(), -10);
    pool->SetCurrent(FixedPointNumber(-1.5));
    EXPECT_EQ(pool->GetAmount(), -2);
}

TEST(PoolStat, CreditAndSpendDontOverflow) {
    const Ref<IPoolStat> pool = New<IPoolStat>(cMin, cMax, 5, cAdd);
    pool->Credit(cMax);
    EXPECT_EQ(pool->Current(), cMax);
    pool->SetCurrent(-5);
    pool->Spend(cMax);
    EXPECT_EQ(pool->Current(), cMin);
    pool->Spend(cMin);
    EXPECT_EQ(pool->Current(), 0);
}

TEST(PoolStat, ClampsEvenIfItsBoundsAreSwapped) {
    const Ref<IPoolStat> pool = New<IPoolStat>(10, 0, 3, cAdd);
    pool->SetCurrent(5);
    EXPECT_EQ(pool->Current(), 10);
    pool->SetCurrent(20);
    EXPECT_EQ(pool->Current(), 0);
}

TEST(PoolStat, ClampsToItsMaximumEvenAfterAnException) {
    const Ref<IPoolStat> pool = New<IPoolStat>(0, 100, 50, cAdd);
    const Ref<WeakToken> buff = New<WeakToken>();
    pool->AddToAccumulator(0, FixedPointNumber(50), buff, EAdjustAccumulators::Max, true);
    EXPECT_THROW(pool->AddToAccumulator(1, FixedPointNumber(1), {}, EAdjustAccumulators::Max),
                 ArgumentOutOfRangeException);
    pool->SetCurrent(150);
    buff->Invoke();
    EXPECT_EQ(pool->Current(), 100);
}

} // namespace
} // namespace Qz::Core::Math
