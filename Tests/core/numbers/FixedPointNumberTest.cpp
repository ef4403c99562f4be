#include "core/numbers/FixedPointNumber.h"

#include "runtime/Exception.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/types/Value.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

namespace Qz::Core::Math {

void PrintTo(FixedPointNumber number, std::ostream* out) {
    *out << number.ToDouble() << " (raw " << number.Raw() << ")";
}

namespace {

using testing::ThrowsMessage;
using N = FixedPointNumber;

constexpr N Raw(int64_t raw) { return N::CreateRaw(raw); }
constexpr int64_t cMin = std::numeric_limits<int64_t>::min();
constexpr const char* cOverflow = "Arithmetic operation resulted in an overflow.";

TEST(FixedPointNumber, IsCreatedFromIntegersInItsRange) {
    EXPECT_EQ(N::Create(4294967295).Raw(), 4294967295 * N::OneL);
    EXPECT_EQ(N::Create(-4294967296), N::MinValue);
    EXPECT_EQ(N(uint64_t{7}), 7);
    EXPECT_THAT([] { N::Create(4294967296); }, ThrowsMessage<OverflowException>(cOverflow));
    EXPECT_THROW(N::Create(-4294967297), OverflowException);
    EXPECT_THROW(N(~uint64_t{0}), OverflowException);
}

TEST(FixedPointNumber, RoundsFractionsAwayFromZero) {
    struct Case {
        double number;
        int64_t raw;
    };
    const Case cases[] = {
        {0.0, 0},         {-0.0, 0},          {1e-12, 1},           {-1e-12, -1},
        {0.1, 107374183}, {-0.1, -107374183}, {-1.25, -1342177280}, {4294967295.5, 4294967295 * N::OneL + N::OneL / 2},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(N::Create(c.number).Raw(), c.raw) << c.number;
        EXPECT_EQ(N::Create(Decimal(c.number)).Raw(), c.raw) << c.number;
    }
    EXPECT_EQ(N::Create(0.1f).Raw(), 107374184); // a float is less precise than a double
}

TEST(FixedPointNumber, RejectsFractionsOutOfRange) {
    N result;
    EXPECT_TRUE(N::TryCreate(-4294967296.0, result));
    EXPECT_EQ(result, N::MinValue);
    for (double number : {std::nan(""), HUGE_VAL, -HUGE_VAL, 1e300, 4294967296.0, -4294967297.0}) {
        result = N::One;
        EXPECT_FALSE(N::TryCreate(number, result)) << number;
        EXPECT_EQ(result, N::Zero) << number;
    }
    EXPECT_EQ(N::Create(std::nan("")), N::Zero);
    EXPECT_EQ(N::Create(-HUGE_VAL).Raw(), cMin);

    result = N::One;
    EXPECT_FALSE(N::TryCreate(Decimal(1e19), result));
    EXPECT_EQ(result, N::Zero);
    EXPECT_FALSE(N::TryCreate(Decimal::MinValue, result));
    EXPECT_TRUE(N::TryCreate(Decimal::Parse("-0.1"), result));
    EXPECT_EQ(result.Raw(), -107374183);
    EXPECT_THAT([] { N::Create(Decimal(1e19)); },
                ThrowsMessage<OverflowException>("Value was either too large or too small for an Int64."));
    EXPECT_THAT([] { N::Create(Decimal::MaxValue); },
                ThrowsMessage<OverflowException>("Value was either too large or too small for a Decimal."));
}

TEST(FixedPointNumber, ConvertsToIntegersAndFloats) {
    N number(-1.25);
    EXPECT_EQ(number.IntegralPart(), -2);
    EXPECT_EQ(number.FractionalPart(), N(0.75));
    EXPECT_EQ(number.ToLong(), -2);
    EXPECT_EQ(static_cast<uint8_t>(number), 254);
    EXPECT_EQ(N(2147483648).ToInt(), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(number.ToDouble(), -1.25);
    EXPECT_EQ(number.ToDecimal().ToString(), "-1.25");
    EXPECT_EQ(N::One.ToDecimal().ToString(), "1");

    N halfwayForAFloat = Raw((int64_t{1} << 61) + (int64_t{1} << 37) + 1);
    EXPECT_EQ(halfwayForAFloat.ToFloat(), 0x1p31f);
    EXPECT_EQ(static_cast<float>(halfwayForAFloat), 0x1.000002p31f);
}

TEST(FixedPointNumber, ComparesWithIntegersAndDecimals) {
    N large(4294967295.5);
    EXPECT_TRUE(large > 4294967295 && large >= 4294967295 && large != 4294967295);
    EXPECT_TRUE(N::MaxValue < 4294967296 && 4294967296 > N::MaxValue && N::MaxValue != 4294967296);
    EXPECT_TRUE(N::MinValue > -4294967297 && N::MinValue == -4294967296);
    EXPECT_TRUE(N(1.5) == Decimal::Parse("1.50") && Decimal(1) != N(1.5) && N::One != Decimal::MaxValue);
    EXPECT_EQ(N(1).CompareTo(N(2)), -1);
    EXPECT_EQ(N::One.GetHashCode(), 1073741824);
    EXPECT_EQ(N::NegativeOne.GetHashCode(), 1073741823);
}

TEST(FixedPointNumber, ComparesWithAnyNumericValue) {
    struct Case {
        Value value;
        int32_t order;
    };
    const Case cases[] = {
        {N(5), 0},
        {int64_t{5}, 0},
        {uint8_t{6}, -1},
        {std::numeric_limits<uint64_t>::max(), -1},
        {std::numeric_limits<int64_t>::min(), 1},
        {u'\x04', 1},
        {5.5f, -1},
        {std::nan(""), 1},
        {Decimal::Parse("5.00"), 0},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(N(5).CompareTo(c.value), c.order) << c.value.GetType().FullName();
        EXPECT_EQ(N(5).Equals(c.value), c.value.Is<N>());
    }
    for (const Value& value : {Value(), Value("5"), Value(true)}) {
        EXPECT_THAT([&] { N(5).CompareTo(value); },
                    ThrowsMessage<ArgumentException>("argument is not a FixedPointNumber"));
        EXPECT_FALSE(N(5).Equals(value));
    }
}

TEST(FixedPointNumber, ToTypeConvertsToOtherTypes) {
    const std::pair<N, Value> cases[] = {
        {N(2.75), 2},     {N(-2.25), -3},  {N(300), uint8_t{44}}, {N(-0.5), ~uint64_t{0}},
        {N(97.5), u'a'},  {N(0.5), true},  {N(0.5), 0.5f},        {N(0.1), Decimal::Parse("0.100000000558794")},
        {N(2.5), N(2.5)}, {N(2.5), "2.5"},
    };
    for (const auto& [number, expected] : cases)
        EXPECT_EQ(number.ToType(expected.GetType(), InvariantCulture()), expected) << expected.GetType().FullName();
    EXPECT_THROW(N(1).ToType(TypeOf<Value>()), InvalidCastException);
}

} // namespace
} // namespace Qz::Core::Math
