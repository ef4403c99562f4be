#include "toolkit/stats/RatingStat.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

TEST(RatingStat, FollowsItsCurve) {
    static constexpr EAccumulatorOp cAdd[] = {EAccumulatorOp::Add};
    const auto percent = [](const FRatingStat::RatingCurve& curve, FixedPointNumber rating) {
        return FixedPointNumber::Min(rating * curve.CurveValue, curve.ClampValue);
    };
    const auto make = [&](FRatingStat::RatingFunc function) {
        return New<FRatingStat>(
            FixedPointNumber(5), FRatingStat::RatingCurve{FixedPointNumber(2), FixedPointNumber(30)},
            std::move(function), FixedPointNumber(0), FixedPointNumber(100), FixedPointNumber(10), cAdd);
    };
    const auto stat = make(percent);
    EXPECT_EQ(stat->Current(), 25);
    stat->AddToAccumulator(0, FixedPointNumber(10));
    EXPECT_EQ(stat->Current(), 35) << "the result of the curve is limited to 30";
    EXPECT_EQ(stat->GetValueFromRating(FixedPointNumber(4)), 8);
    EXPECT_EQ(make(nullptr)->Current(), 10);
}

} // namespace
} // namespace Qz::Core::Math
