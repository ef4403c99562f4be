#include "core/stats/ModifiedStat.h"
#include "core/stats/StatListener.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

constexpr EAccumulatorOp cAdd[] = {EAccumulatorOp::Add};

TEST(ModifiedStat, ReportsOnlyChangesWithinItsBounds) {
    const Ref<IModifiedStat> stat = New<IModifiedStat>(0, 10, 12, cAdd);
    const auto listener = Listen(stat);
    const auto change = [&](int32_t amount) {
        stat->AddToAccumulator(0, FixedPointNumber(amount));
        return listener->TakeReports();
    };
    EXPECT_EQ(stat->Current(), 10);
    EXPECT_EQ(change(3), 0); // the raw value is 15, still above the maximum
    EXPECT_EQ(change(-6), 1);
    EXPECT_EQ(listener->seen, 9);
    EXPECT_EQ(change(-20), 1);
    EXPECT_EQ(listener->seen, 0);
    EXPECT_EQ(change(-1), 0);
    EXPECT_EQ(stat->RawValue()->Current(), -12);
}

TEST(ModifiedStat, NewBoundsApplyImmediatelyAndAreReportedWithTheNextChange) {
    const Ref<IModifiedStat> stat = New<IModifiedStat>(0, 10, 12, cAdd);
    const auto listener = Listen(stat);
    stat->SetMax(8);
    EXPECT_EQ(stat->Current(), 8);
    EXPECT_EQ(listener->TakeReports(), 0);
    stat->AddToAccumulator(0, FixedPointNumber(1));
    EXPECT_EQ(listener->TakeReports(), 1);

    stat->SetMin(13); // above the maximum
    EXPECT_EQ(stat->Current(), 13);
    stat->AddToAccumulator(0, FixedPointNumber(1));
    EXPECT_EQ(stat->Current(), 8);
}

class Doubled : public FModifiedStat {
public:
    Doubled() : FModifiedStat(FixedPointNumber(0), FixedPointNumber(10), FixedPointNumber(4), cAdd) {
        RememberCurrent();
    }
    FixedPointNumber Current() const override { return FModifiedStat::Current() * 2; }
};

TEST(ModifiedStat, ReportsTheCurrentValueOfADerivedClass) {
    const Ref<FModifiedStat> stat = New<Doubled>();
    const auto listener = Listen(stat);
    stat->AddToAccumulator(0, FixedPointNumber(0));
    EXPECT_EQ(listener->TakeReports(), 0);
    stat->AddToAccumulator(0, FixedPointNumber(1));
    EXPECT_EQ(listener->seen, 10);
}

} // namespace
} // namespace Qz::Core::Math
