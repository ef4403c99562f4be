#include "core/stats/Ease.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Qz::Core::Math {
namespace {

TEST(Ease, StartsAt0AndEndsAt1) {
    for (int type = -1; type <= 32; ++type) {
        const auto ease = [&](double t) { return Ease::Interpolate(static_cast<Ease::Type>(type), t); };
        EXPECT_NEAR(ease(0), 0, 1e-12) << type;
        EXPECT_NEAR(ease(1), 1, 1e-12) << type;
    }
}

TEST(Ease, FollowsTheCurveOfEachType) {
    using enum Ease::Type;
    struct Case {
        Ease::Type type;
        double t, expected;
    };
    const Case cases[] = {
        {Linear, 0.3, 0.3},
        {static_cast<Ease::Type>(32), 0.3, 0.3},
        {static_cast<Ease::Type>(-1), 0.3, 0.3},
        {QuadraticIn, 0.5, 0.25},
        {QuadraticOut, 0.5, 0.75},
        {QuadraticInOut, 0.25, 0.125},
        {QuadraticInOut, 0.75, 0.875},
        {CubicIn, 0.5, 0.125},
        {QuarticOut, 0.5, 0.9375},
        {QuinticInOut, 0.25, 0.015625},
        {ExponentialIn, 0.5, 0.03125},
        {ExponentialOutIn, 0.25, 0.484375},
        {CircleIn, 0.5, 0.1339745962155614},
        {SineIn, 0.5, 0.2928932188134524},
        {SineOut, 0.5, 0.7071067811865476},
        {ElasticIn, 0.5, -0.015625},
        {ElasticOut, 0.5, 1.015625},
        {ElasticInOut, 0.5, 0.5},
        {BounceIn, 0.5, 0.234375},
        {BounceOut, 0.25, 0.47265625},
        {BounceOut, 0.5, 0.765625},
        {BounceOut, 0.95, 0.984375 + 7.5625 * (0.95 - 2.625 / 2.75) * (0.95 - 2.625 / 2.75)},
        {BackIn, 0.5, -0.0876975},
        {BackOut, 0.5, 1.0876975},
        {BackInOut, 0.5, 0.5},
    };
    for (const auto& [type, t, expected] : cases)
        EXPECT_NEAR(Ease::Interpolate(type, t), expected, 1e-12) << static_cast<int>(type) << " at " << t;
    EXPECT_TRUE(std::isnan(Ease::Circle::In(1.5)));
    EXPECT_EQ(Ease::Elastic::Out(0.5, 2)(1), 1);
}

} // namespace
} // namespace Qz::Core::Math
