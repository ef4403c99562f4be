#include "core/numbers/FixedPointNumber.h"

#include "runtime/Exception.h"

#include <gtest/gtest.h>

#include <functional>

namespace Qz::Core::Math {
namespace {

using N = FixedPointNumber;

constexpr N Raw(int64_t raw) { return N::CreateRaw(raw); }
constexpr int64_t cMin = std::numeric_limits<int64_t>::min();
constexpr int64_t cMax = std::numeric_limits<int64_t>::max();

TEST(FixedPointArithmetic, TruncatesTowardZero) {
    struct Case {
        N left;
        char operation;
        N right;
        int64_t raw;
    };
    const Case cases[] = {
        {N(-1.5), '*', N(2), -3 * N::OneL},
        {Raw(1), '*', Raw(1), 0},
        {Raw(-1), '*', Raw(1), 0},
        {Raw(3), '*', N::OneHalf, 1},
        {Raw(-3), '*', N::OneHalf, -1},
        {N::MaxValue, '*', N(2), cMax - 1},
        {N::MaxValue, '+', N::MaxValue, cMax - 1},
        {N(1), '/', N(3), 357913941},
        {N(-1), '/', N(3), -357913941},
        {N(1), '/', N(0.5), 2 * N::OneL},
        {N(7), '/', N(-2), -7 * N::OneL / 2},
        {N::MaxValue, '/', N(1), N::MaxValue.Raw()},
        {N::MinValue, '/', N(-1), int64_t{1} << 62},
        {N(1), '/', N(-1.5), -715827882},
        {N(5.5), '%', N(2), 3 * N::OneL / 2},
        {N(-5.5), '%', N(2), -3 * N::OneL / 2},
        {Raw(cMin), '%', Raw(-1), 0},
    };
    for (const Case& c : cases) {
        N result = c.operation == '*'   ? c.left * c.right
                   : c.operation == '/' ? c.left / c.right
                   : c.operation == '%' ? c.left % c.right
                                        : c.left + c.right;
        EXPECT_EQ(result.Raw(), c.raw) << c.left.ToDouble() << c.operation << c.right.ToDouble();
    }
}

TEST(FixedPointArithmetic, MixesWithIntegers) {
    EXPECT_EQ(N(2.5) + 1, N(3.5));
    EXPECT_EQ(1 - N(2.5), N(-1.5));
    EXPECT_EQ(Raw(3) * 4294967296, Raw(3 * 4294967296)); // the factor may exceed the range of fixed-point numbers
    EXPECT_EQ(Raw(-7) / 2, Raw(-3));
    EXPECT_EQ(10 / N(4), N(2.5));
    EXPECT_EQ(N(-5.5) % 2, N(-1.5));
    EXPECT_EQ(7 % N(2.5), N(2));
    N counter(0.5);
    EXPECT_EQ(++counter, N(1.5));
    EXPECT_EQ(counter -= 2, N(-0.5));
}

TEST(FixedPointArithmetic, DivideOrZeroAndRemainderOrDividendAcceptZero) {
    EXPECT_EQ(N::DivideOrZero(N(5), N()), N());
    EXPECT_EQ(N::DivideOrZero(N(5), 2), N(2.5));
    EXPECT_EQ(N::DivideOrZero(5, N(2)), N(2.5));
    EXPECT_THROW(N::DivideOrZero(4294967296, N()), OverflowException);
    EXPECT_EQ(N::RemainderOrDividend(5, N()), N(5));
    EXPECT_EQ(N::RemainderOrDividend(N(-5.5), 0), N(-5.5));
    EXPECT_EQ(N::RemainderOrDividend(N(-5.5), 2), N(-1.5));
}

TEST(FixedPointArithmetic, ThrowsOnOverflowAndDivisionByZero) {
    const std::function<void()> overflows[] = {
        [] { N::MaxValue + N::MaxValue + Raw(2); },
        [] { N::MinValue - N::MaxValue - Raw(2); },
        [] { N::MaxValue* N(4); },
        [] { Raw(cMin) * N(1); },
        [] { N::MaxValue * 3; },
        [] { N::MaxValue / N(0.5); },
        [] { N(1) + 4294967296; },
        [] { 4294967296 / N(1); },
        [] { -Raw(cMin); },
        [] { Raw(cMin) / N(-1); },
        [] { Raw(cMin) / -1; },
        [] { N::DivideToLong(cMax, N(0.5)); },
        [] { Raw(cMin).MultiplyToLong(Raw(cMin)); },
        [] { N::DivideToLong(Raw(cMin), Raw(-1)); },
    };
    for (size_t i = 0; i < std::size(overflows); ++i) EXPECT_THROW(overflows[i](), OverflowException) << i;

    const std::function<void()> zeroDivisors[] = {
        [] { N(1) / N::Zero; },
        [] { N(1) / 0; },
        [] { N(1) % N::Zero; },
        [] { 1 % N::Zero; },
        [] { N::Divide(1, 0); },
        [] { N::DivideToLong(5, N::Zero); },
        [] { N::DivideToLong(N(5), 0); },
        [] {
            int64_t rest;
            N::DivRem(5, 0, rest);
        },
    };
    for (size_t i = 0; i < std::size(zeroDivisors); ++i) EXPECT_THROW(zeroDivisors[i](), DivideByZeroException) << i;

    N number = N::MaxValue;
    EXPECT_THROW(number.Multiply(N(4)), OverflowException);
    EXPECT_EQ(number, N::MaxValue);
}

TEST(FixedPointArithmetic, MultipliesAndDividesToWholeNumbers) {
    EXPECT_EQ(N(2.5).MultiplyToLong(3), 7);
    EXPECT_EQ(N(-2.5).MultiplyToLong(3), -7);
    EXPECT_EQ(N(2.5).MultiplyToLong(N(2.5)), 6);
    EXPECT_EQ(N(-2.5).MultiplyToLong(N(2.5)), -6);
    EXPECT_EQ(N(0.1875).MultiplyToLong(N(5.5)), 1);
    EXPECT_EQ(N(1.1).MultiplyToLong(N(10.1)), 11);
    EXPECT_EQ(N::DivideToLong(-7, N(2)), -3);
    EXPECT_EQ(N::DivideToLong(int64_t{1} << 60, N(0.25)), int64_t{1} << 62);
    EXPECT_EQ(N::DivideToLong(cMin, N(1)), cMin);
    EXPECT_EQ(N::DivideToLong(N(-2.5), 2), -1);
    EXPECT_EQ(N::DivideToLong(N(-7), N(2)), -3);
    EXPECT_EQ(N::Divide(10, 4), N(2.5));
    int64_t rest = 0;
    EXPECT_EQ(N::DivRem(-7, 2, rest), -3);
    EXPECT_EQ(rest, -1);
}

TEST(FixedPointArithmetic, RoundsToWholeNumbers) {
    struct Case {
        double number;
        int32_t floor, ceil, round;
    };
    const Case cases[] = {
        {2.5, 2, 3, 3}, {-2.5, -3, -2, -2}, {-2.75, -3, -2, -3}, {-2.25, -3, -2, -2}, {-0.5, -1, 0, 0}, {2, 2, 2, 2},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(N::Floor(N(c.number)), c.floor) << c.number;
        EXPECT_EQ(N::CeilToInt(N(c.number)), c.ceil) << c.number;
        EXPECT_EQ(N::RoundToInt(N(c.number)), c.round) << c.number;
    }
    EXPECT_EQ(N::FloorToInt(N(4294967295.5)), -1);
}

TEST(FixedPointArithmetic, ComputesClampMinMaxAbsAndShifts) {
    EXPECT_EQ(N::Clamp(N(5), N(1), N(10)), 5);
    EXPECT_EQ(N::Clamp(N(5), N(10), N(0)), 10);
    EXPECT_EQ(N::Clamp(N(15), N(10), N(0)), 0);
    EXPECT_EQ(N::Min(N(1), N(2)), 1);
    EXPECT_EQ(N::Max(N(1), N(2)), 2);
    EXPECT_EQ(N::Abs(N(-1.5)), N(1.5));
    EXPECT_EQ(N::Abs(Raw(cMin)).Raw(), cMin);
    EXPECT_EQ(N::One << 64, N::One);
    EXPECT_EQ(N::NegativeOne >> 31, Raw(-1));
}

} // namespace
} // namespace Qz::Core::Math
