#include "core/numbers/QzMath.h"

#include "core/vectors/Vector3.h"
#include "runtime/Exception.h"
#include "toolkit/numbers/HumanSizeReadable.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

TEST(QzMath, RaisesToWholePowers) {
    EXPECT_EQ(QzMath::Pow<int64_t>(2, 10), 1024);
    EXPECT_EQ(QzMath::Pow<int64_t>(10, 0), 1);
    EXPECT_EQ(QzMath::Pow<int64_t>(0, 5), 0);
    EXPECT_EQ(QzMath::Pow<int64_t>(2, -1), 0);
    EXPECT_EQ(QzMath::Pow<int64_t>(-1, -3), -1);
    EXPECT_EQ(QzMath::Pow<int64_t>(-1, std::numeric_limits<int32_t>::min()), 1);
    EXPECT_EQ(QzMath::Pow(1.5, 3), 3.375);
    EXPECT_THROW(QzMath::Pow<int64_t>(0, -1), DivideByZeroException);
    EXPECT_THROW(QzMath::Pow(FixedPointNumber(), 0), ArithmeticException);
}

TEST(QzMath, FindsTheGreatestCommonDivisor) {
    const int64_t cases[][3] = {{12, 18, 6}, {-12, 18, 6}, {7, 7, 7}, {0, 5, 5}, {5, 0, 5}, {0, 0, 0}};
    for (const auto& [a, b, divisor] : cases) EXPECT_EQ(QzMath::GCD(a, b), divisor);
}

TEST(QzMath, RoundsAmountsUpWithinTheirRange) {
    const std::pair<double, int32_t> cases[] = {
        {2.1, 3}, {2, 2}, {-2.5, -2}, {3e9, 2147483647}, {2147483647.5, 2147483647}, {-3e9, -2147483648}};
    for (const auto& [amount, rounded] : cases)
        EXPECT_EQ(QzMath::RoundUpLogic(FixedPointNumber(amount)), rounded) << amount;
}

TEST(QzMath, NormalizesAngles) {
    EXPECT_EQ(QzMath::NormalizeRotation({-90, 450, 30}), Vector3<float>(270, 90, 30));
    EXPECT_EQ(QzMath::NormalizeAngle(-0.000001f), 360);
    EXPECT_EQ(QzMath::Clamp(0.5, 1, 0), 0);
    EXPECT_EQ(QzMath::Lerp(2, 4, 2), 6);
    EXPECT_EQ(QzMath::InverseLerp(2, 4, 3), 0.5);
}

TEST(HumanSizeReadable, ChoosesTheUnit) {
    const std::pair<int64_t, const char*> cases[] = {
        {0, "0 B"},
        {1023, "1023 B"},
        {1024, "1 KB"},
        {1048575, "1023.999 KB"},
        {1048576, "1 MB"},
        {-1536, "-1.5 KB"},
        {-1048577, "-1.001 MB"},
        {std::numeric_limits<int64_t>::max(), "7.999 EB"},
        {std::numeric_limits<int64_t>::min(), "-9223372036854775808 B"},
    };
    CultureScope scope(InvariantCulture());
    for (const auto& [bytes, text] : cases) EXPECT_EQ(HumanSizeReadable::GetBytesReadable(bytes), text);
    EXPECT_EQ(HumanSizeReadable::ToStringMB(1572864), "1.50 MB");
    EXPECT_EQ(HumanSizeReadable::ToStringKB(100), "0.10 KB");
}

} // namespace
} // namespace Qz::Core::Math
