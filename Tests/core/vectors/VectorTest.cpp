#include "core/vectors/Normal.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using Fixed = FixedPointNumber;
using Int2 = Vector2<int32_t>;
using Float2 = Vector2<float>;
using Long3 = Vector3<int64_t>;
using Fixed3 = Vector3<Fixed>;

constexpr Fixed Raw(int64_t raw) { return Fixed::CreateRaw(raw); }
Fixed3 MakeFixed(double x, double y, double z) { return {Fixed(x), Fixed(y), Fixed(z)}; }

TEST(Vector2, ComputesComponentByComponent) {
    EXPECT_EQ(Int2(2, 3) * Int2(4, 5), Int2(8, 15));
    EXPECT_EQ(Int2(7, 8) / Int2(2, 0), Int2(3, 0));
    EXPECT_EQ(Int2(2, 3) - Int2::One + Int2::UnitY * 2, Int2(1, 4));
    EXPECT_EQ(-Int2(3, -4) * 0.5, Int2(-1, 2));
    EXPECT_EQ(Fixed(0.5) * Int2(3, -3), Int2(1, -2));
    EXPECT_EQ(Decimal(2) * Vector2<Decimal>(1, 2), Vector2<Decimal>(2, 4));
    EXPECT_THROW((void)(Vector2<Fixed>(Fixed(1)) / Fixed()), DivideByZeroException);
}

TEST(Vector2, CalculatesLengthsAndRotations) {
    EXPECT_EQ(Int2::Dot({1, 2}, {3, 4}), 11);
    EXPECT_EQ(Int2(3, 4).Len(), 5);
    EXPECT_EQ(Int2(3, 4).FLen(), Fixed(5));
    EXPECT_EQ(Int2::Projection({3, 4}, {2, 0}), Int2(12, 0));
    EXPECT_EQ(Int2::UnitX.RotateLeft(), Int2(0, 1));
    EXPECT_EQ(Int2::UnitX.RotateRight(), Int2(0, -1));
    EXPECT_EQ((Vector2<uint8_t>(1, 2).RotateLeft()), (Vector2<uint8_t>(253, 1)));
    EXPECT_TRUE(std::isnan(Int2(50000, 0).Len())); // the square of 50000 overflows
    EXPECT_THROW(Int2(50000, 0).FLen(), ArithmeticException);

    EXPECT_TRUE(Float2(1, 1).WithinTolerance({1.5f, 0}, {0.5f, 1}));
    EXPECT_FALSE(Float2(1, 1).WithinTolerance({1.5f, 0}, {0.5f, 0.99f}));
    EXPECT_FALSE(Float2(std::nanf(""), 1).WithinTolerance({1, 1}, {9, 9}));
}

TEST(Vector2, HashesComparesAndFormatsItsComponents) {
    CultureScope scope(InvariantCulture());
    EXPECT_EQ(Int2(1, 2).GetHashCode(), 0x533A267C);
    EXPECT_EQ(Int2(2, 1).GetHashCode(), 0x0D92E04C);
    EXPECT_LT(Int2(1, 9).CompareTo({2, 0}), 0);
    EXPECT_GT(Int2(2, 1).CompareTo({2, 0}), 0);
    EXPECT_LT(Float2(std::nanf(""), 0).CompareTo({-1, 0}), 0);
    EXPECT_NE(Float2(std::nanf(""), 0), Float2(std::nanf(""), 0));
    EXPECT_EQ(Int2(3, -4).ToString(), "(3, -4)");
    EXPECT_EQ((Vector2<Fixed>(Fixed(1.5), Fixed(-2)).ToString()), "(1.5, -2)");

    Value value = Int2(3, -4);
    EXPECT_EQ(value.GetType().FindField("y")->Read(value), Value(-4));
    EXPECT_NE(value, Value(Vector2<int64_t>(3, -4)));
}

TEST(Vector2, HoldsTypesWithoutArithmetic) {
    const Vector2<bool> flags(true, false);
    EXPECT_EQ(flags.ToString(), "(True, False)");
    EXPECT_EQ(flags.GetHashCode(), Vector2<bool>(true, false).GetHashCode());
    EXPECT_THROW((void)(flags == flags), Exception);
    EXPECT_THROW((void)(flags + flags), Exception);
}

TEST(Vector3, ComputesComponentByComponent) {
    EXPECT_EQ(Long3(5, -7, 9) / Long3(2, 2, 0), Long3(2, -3, 0));
    EXPECT_EQ(Long3(3, -3, 1) * 0.5f, Long3(1, -1, 0));
    EXPECT_EQ(Long3(-3, 3, 0) / Fixed(2), Long3(-2, 1, 0));
    EXPECT_EQ(MakeFixed(1, 2, 3) / Fixed(), Fixed3::Zero);
    EXPECT_EQ(MakeFixed(1, 2, 3) / MakeFixed(0, 4, 2), MakeFixed(0, 0.5, 1.5));
    EXPECT_THROW((void)(Vector3<Decimal>(1) / Fixed()), DivideByZeroException);
    EXPECT_THROW((void)(Fixed3(Raw(INT64_MAX)) + Fixed3(Raw(1))), OverflowException);
}

TEST(Vector3, CalculatesProductsAndLengths) {
    EXPECT_EQ(Long3::Dot({1, 2, 3}, {4, 5, 6}), 32);
    EXPECT_EQ(Long3::Cross(Long3::UnitX, Long3::UnitY), Long3::UnitZ);
    EXPECT_EQ(Long3::Cross({1, 2, 3}, {4, 5, 6}), Long3(-3, 6, -3));
    EXPECT_EQ(Long3(1, 2, 2).FLen(), Fixed(3));
    EXPECT_EQ(MakeFixed(1, 2, 2).Len(), 3);
    EXPECT_THROW(Long3(65536, 0, 0).FLen(), OverflowException);
    EXPECT_TRUE(Long3(1, 2, 3).WithinTolerance({2, 3, 4}, {1, 1, 1}));
    EXPECT_FALSE(Long3(1, 2, 3).WithinTolerance({2, 3, 4}, {1, 1, 0}));
}

TEST(Vector3, HashesComparesAndFormatsItsComponents) {
    CultureScope scope(InvariantCulture());
    EXPECT_NE(Long3(1, 2, 3), Long3(1, 2, 99));
    EXPECT_EQ(Long3(1, 2, 3).GetHashCode(), 1396319868);
    EXPECT_EQ(Long3(1, 2, 99).GetHashCode(), 1396319868);
    EXPECT_EQ(MakeFixed(1, 2, 3).GetHashCode(), 761929893);
    EXPECT_GT(Long3(1, 2, 4).CompareTo({1, 2, 3}), 0);
    EXPECT_EQ(MakeFixed(1.5, 0, -2).ToString(), "(1.5, 0, -2)");
}

TEST(Normal, HasLengthOne) {
    EXPECT_EQ(Normal(MakeFixed(-2, 0, 0)), MakeFixed(-1, 0, 0));
    EXPECT_EQ(Normal(MakeFixed(3, 4, 0)), Fixed3(Fixed::Divide(3, 5), Fixed::Divide(4, 5), Fixed()));
    EXPECT_EQ(Normal(Float2(3, 4)), Float2(0.6f, 0.8f));
    EXPECT_EQ(Normal(Vector3<double>(3, 4, 0)), Vector3<double>(0.6, 0.8, 0));
    EXPECT_EQ(Normal(Vector2<Decimal>(3, 4)), Vector2<Decimal>(Decimal::Parse("0.6"), Decimal::Parse("0.8")));
    EXPECT_EQ(Normal(Float2(1e20f, 0)), Float2::Zero); // the square of 1e20f is infinite
}

TEST(Normal, IsZeroForVeryShortVectors) {
    EXPECT_EQ(Normal(Vector3<Decimal>()), Vector3<Decimal>::Zero);
    EXPECT_EQ(Normal(Float2(1e-5f, 0)), Float2::Zero);
    EXPECT_EQ(Normal(Float2(std::nextafter(1e-5f, 1.0f), 0)), Float2::UnitX);
    const int64_t longest = 188237; // the largest raw value whose square is at most 32 raw units
    EXPECT_EQ(Normal(Fixed3(Raw(longest), Fixed(), Fixed())), Fixed3::Zero);
    EXPECT_GE(Normal(Fixed3(Raw(longest + 1), Fixed(), Fixed())).x, Fixed(1));
}

} // namespace
} // namespace Qz::Core::Math
