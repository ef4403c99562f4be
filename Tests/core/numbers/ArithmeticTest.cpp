#include "core/numbers/Arithmetic.h"

#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using Fixed = FixedPointNumber;
using Byte = Arithmetic<uint8_t>;
using Int = Arithmetic<int32_t>;
using UInt = Arithmetic<uint32_t>;
using Long = Arithmetic<int64_t>;
using ULong = Arithmetic<uint64_t>;
constexpr int32_t cMin = std::numeric_limits<int32_t>::min(), cMax = std::numeric_limits<int32_t>::max();

template<class T> class IntegerArithmetic : public testing::Test {};
using Integers = testing::Types<uint8_t, int8_t, char16_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t>;
TYPED_TEST_SUITE(IntegerArithmetic, Integers);

TYPED_TEST(IntegerArithmetic, WrapsOnOverflowAndAllowsDivisionByZero) {
    using T = TypeParam;
    using A = Arithmetic<T>;
    EXPECT_EQ(A::Add(A::MaxValue, 1), A::MinValue);
    EXPECT_EQ(A::Subtract(A::MinValue, 1), A::MaxValue);
    EXPECT_EQ(A::Multiply(A::MaxValue, A::MaxValue), T(1));
    EXPECT_EQ(A::Negate(5), A::SignedType ? T(-5) : T(A::MaxValue - 5));

    T rest;
    EXPECT_EQ(A::DivRem(7, 0, rest), T(0));
    EXPECT_EQ(rest, T(7));
    EXPECT_EQ(A::DivRem(A::MinValue, T(-1), rest), A::SignedType ? A::MinValue : T(0));
    EXPECT_EQ(rest, T(0));

    EXPECT_EQ(A::LeftShift(1, sizeof(T) == 8 ? 65 : 33), T(2));
    EXPECT_EQ(A::RightShift(A::MaxValue, -1), A::SignedType || sizeof(T) < 4 ? T(0) : T(1));
    EXPECT_EQ(A::BitwiseNegation(A::MinValue), A::MaxValue);
    EXPECT_EQ(A::BitwiseOr(A::BitwiseAnd(6, 3), A::BitwiseXor(5, 4)), T(3));

    if (A::SignedType && sizeof(T) < 4)
        EXPECT_THROW(A::Abs(A::MinValue), OverflowException);
    else
        EXPECT_EQ(A::Abs(A::MinValue), A::MinValue);
}

TEST(Arithmetic, MultipliesAndDividesByFractionsOfAllTypes) {
    EXPECT_EQ(Int::Multiply(-3, 0.5f), -1);
    EXPECT_EQ(Int::Multiply(-3, Decimal::Parse("0.5")), -1);
    EXPECT_EQ(Int::Multiply(-3, Fixed(0.5)), -2);
    EXPECT_EQ(Int::Multiply(2'000'000'000, 2.0), cMax);
    EXPECT_EQ(Int::Multiply(16777217, 1.0f), 16777216);
    EXPECT_EQ(Int::Divide(-7, 2.0), -3);
    EXPECT_EQ(Int::Divide(-7, Fixed(2)), -4);
    EXPECT_EQ(Int::Divide(5, 0.0f), cMin);
    EXPECT_EQ(Int::Divide(0, 0.0f), 0);
    EXPECT_EQ(Byte::Divide(5, 0.0f), 255);
    EXPECT_EQ(Byte::Multiply(200, 1.5), 44);
    EXPECT_EQ(UInt::Divide(5, 0.0f), 4294967295u);
    EXPECT_EQ(ULong::Multiply(3, Fixed(-0.5)), ~uint64_t{0});
    EXPECT_EQ(ULong::Divide(7, Fixed(2)), 3u);
    EXPECT_THROW(Byte::Multiply(200, Decimal(2)), OverflowException);
    EXPECT_THROW(Int::Divide(10, Fixed()), DivideByZeroException);
    EXPECT_THROW(Long::Divide(int64_t{1} << 32, Fixed(2)), OverflowException);

    EXPECT_EQ(Arithmetic<float>::Multiply(0.1f, 0.1), static_cast<float>(0.1f * 0.1));
    EXPECT_EQ(Arithmetic<float>::Multiply(0.1f, Decimal(3)), 0.3f);
    EXPECT_EQ(Arithmetic<double>::Divide(1, Fixed(4)), 0.25);
    EXPECT_EQ(Arithmetic<Decimal>::Multiply(10, Fixed(0.5)), 5);
    EXPECT_EQ(Arithmetic<Decimal>::Divide(10, 0.1f), 100);
    EXPECT_EQ(Arithmetic<Fixed>::Multiply(Fixed(3), 0.5f), Fixed(1.5));
    EXPECT_EQ(Arithmetic<Fixed>::Divide(Fixed(3), Decimal(2)), Fixed(1.5));
}

TEST(Arithmetic, RoundsFractionalQuotientsDown) {
    const auto check = [](auto a, auto b, auto quotient, auto remainder, auto truncatedRemainder) {
        using T = decltype(a);
        T rest;
        EXPECT_EQ(Arithmetic<T>::DivRem(a, b, rest), quotient);
        EXPECT_EQ(rest, remainder);
        EXPECT_EQ(Arithmetic<T>::Mod(a, b), truncatedRemainder);
    };
    check(-7.0f, 2.0f, -4.0f, 1.0f, -1.0f);
    check(-7.0, 2.0, -4.0, 1.0, -1.0);
    check(Fixed(-7), Fixed(2), Fixed(-4), Fixed(1), Fixed(-1));
    check(Decimal(1), Decimal(3), Decimal(0), Decimal::Parse("0.9999999999999999999999999999"), Decimal(1));
    EXPECT_TRUE(std::isnan(Arithmetic<float>::Mod(1, 0)));
}

TEST(Arithmetic, WorksOnTheBitsOfFixedPointNumbers) {
    using A = Arithmetic<Fixed>;
    EXPECT_EQ(A::BitwiseAnd(Fixed(1.5), Fixed(1)), Fixed(1));
    EXPECT_EQ(A::BitwiseNegation(Fixed()).Raw(), -1);
    EXPECT_EQ(A::RightShift(Fixed(-3), 65), Fixed(-1.5));
    EXPECT_EQ(A::ToDecimal(Fixed(0.5)), Decimal::Parse("0.5"));
}

TEST(Arithmetic, NearZeroAcceptsUpToItsTolerance) {
    EXPECT_TRUE(NearZero(1e-10f));
    EXPECT_FALSE(NearZero(2e-10f));
    EXPECT_FALSE(NearZero(std::nan("")));
    EXPECT_TRUE(NearZero(Decimal::Parse("-0.0000000001")));
    EXPECT_TRUE(NearZero(Fixed::CreateRaw(-32)));
    EXPECT_FALSE(NearZero(Fixed::CreateRaw(33)));
}

TEST(Arithmetic, ThrowsForTypesWithoutArithmetic) {
    try {
        Arithmetic<bool>::Add(true, true);
        FAIL();
    } catch (const Exception& failure) {
        EXPECT_EQ(failure.Message(), "Type System.Boolean does not have an arithmetic logic handler defined for it");
    }
}

} // namespace
} // namespace Qz::Core::Math
