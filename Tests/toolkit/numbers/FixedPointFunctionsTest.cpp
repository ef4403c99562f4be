#include "core/numbers/FPNLookupTable.h"
#include "runtime/Exception.h"
#include "toolkit/numbers/FPNLookupTableWriter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

namespace Qz::Core::Math {
namespace {

using testing::ThrowsMessage;
using N = FixedPointNumber;

constexpr N Raw(int64_t raw) { return N::CreateRaw(raw); }

TEST(FixedPointRoots, HaveTheSameBitsOnAllPlatforms) {
    struct Case {
        N result;
        int64_t raw;
    };
    const Case cases[] = {
        {N(2).Sqrt(), 1518500249},
        {N::GetSquareRoot(N(2)), 1518500250},
        {N(4).Sqrt(), 2 * N::OneL},
        {Raw(1).Sqrt(), 32768},
        {N::Zero.Sqrt(), 0},
        {N::GetSquareRoot(N(961)), 31 * N::OneL},
        {N::GetRoot(N(8), 3), 2 * N::OneL},
        {N::GetRoot(N(27), 3), 3 * N::OneL},
        {N::GetRoot(N(16), -2), 268435457},
        {N::GetRoot(N(5), 0), N::OneL},
        {N::GetRoot(N::One, 5), N::OneL},
        {N::Pow(N(2), -1), N::OneL / 2},
        {N::Pow(N(-1.5), 3), -27 * N::OneL / 8},
        {N(2).Power(N(0.5)), 1518500249},
        {N(2).Power(N(1.5)), 3037000498},
        {N(2).Power(N(10)), 1024 * N::OneL},
        {N(2).Power(N(10) + Raw(1)), 1024 * N::OneL}, // halving the exponent drops its lowest bit
        {N(2).Power(N(-1)), N::OneL / 2},
        {N(9).Power(N(-0.5)), 357913941},
        {N::Zero.Power(N(-1)), int64_t{1} << 60},
        {N(-2).Power(N(3)), -8 * N::OneL},
        {N(-2).Power(N(-3)), -N::OneL / 8},
        {N(-7).Power(N::Zero), N::OneL},
    };
    for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(cases[i].result.Raw(), cases[i].raw) << "case " << i;

    for (int64_t threshold : {1, 2, 1000}) // the result is accurate with any threshold
        for (int64_t raw = 1; raw < N::OneL * 1000; raw = raw * 7 + 3)
            EXPECT_NEAR(N::Sqrt(Raw(raw), threshold).ToDouble(), std::sqrt(Raw(raw).ToDouble()), 0x1p-14) << raw;
}

TEST(FixedPointRoots, ThrowIfThereIsNoResult) {
    EXPECT_THAT([] { Raw(-1).Sqrt(); }, ThrowsMessage<ArithmeticException>("Sqrt called on a negative number"));
    EXPECT_THAT([] { N::GetSquareRoot(Raw(-1)); },
                ThrowsMessage<ArithmeticException>("GetSquareRoot called on a negative number"));
    EXPECT_THAT([] { N::GetRoot(Raw(-1), 2); },
                ThrowsMessage<ArithmeticException>("GetRoot called on a negative number"));
    EXPECT_THAT([] { N::Pow(N::Zero, 0); }, ThrowsMessage<ArithmeticException>("Pow(0, 0) is undefined"));
    EXPECT_THROW(N::Pow(N::Zero, -1), DivideByZeroException);
    EXPECT_THROW(N::GetRoot(N::Zero, -1), DivideByZeroException);
    EXPECT_THROW(N::GetSquareRoot(N(6000000)), OverflowException);
    EXPECT_THROW(N(-2).Power(N(0.5)), ArithmeticException);
}

TEST(FixedPointTrigonometry, ReturnsValuesFromTheTables) {
    struct Case {
        N result;
        int64_t raw;
    };
    const Case cases[] = {
        {N::WrapToTwoPi(-N::HalfPi), N::ThreeHalvesPi.Raw()},
        {N::WrapToTwoPi(N::TwoPi), 0},
        {N::Sin(N::Zero), 0},
        {N::Sin(N::HalfPi), N::OneL},
        {N::Sin(N::Pi), 0},
        {N::Sin(N::ThreeHalvesPi), -N::OneL},
        {N::Sin(-N::HalfPi), -N::OneL},
        {N::Sin(N(1)), 903451053},
        {N::Sin(N(-1)), -903451053},
        {N::Sin(Raw(823549)), 0},
        {N::Sin(Raw(823550)), 823951},
        {N::Sin(Raw(1685806163)), 1073741507},
        {N::Sin(Raw(1685806164)), N::OneL},
        {N::Cos(N::Zero), N::OneL},
        {N::Cos(N::HalfPi), 0},
        {N::Cos(N::Pi), -N::OneL},
        {N::Cos(N(1)), 580256579},
        {N::Tan(N::Zero), 0},
        {N::Asin(N(0.5)), 561907083},
        {N::Asin(N(-0.5)), -562512774},
        {N::Asin(N::One), N::HalfPi.Raw()},
        {N::Asin(N::NegativeOne), -N::HalfPi.Raw()},
        {N::Asin(Raw(1)), 0},
        {N::Asin(Raw(-1)), -524544},
        {N::Acos(N::One), 0},
        {N::Acos(N::NegativeOne), N::Pi.Raw()},
    };
    for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(cases[i].result.Raw(), cases[i].raw) << "case " << i;
    EXPECT_THROW(N::Tan(N::HalfPi), DivideByZeroException);
    EXPECT_THROW(N::Cos(Raw(std::numeric_limits<int64_t>::max())), OverflowException);
    EXPECT_THROW(N::Asin(N::One + Raw(1)), ArgumentOutOfRangeException);
    EXPECT_THROW(N::Acos(N::NegativeOne - Raw(1)), ArgumentOutOfRangeException);
}

TEST(FPNLookupTable, EqualsTheTablesThatItsWriterBuilds) {
    auto expectTable = [](std::span<const int64_t> table, const std::vector<uint64_t>& made) {
        ASSERT_EQ(table.size(), made.size());
        for (size_t i = 0; i < made.size(); ++i) ASSERT_EQ(table[i], static_cast<int64_t>(made[i] >> 32)) << i;
    };
    expectTable(FPNLookupTable::Sine, FPNLookupTableWriter::BuildSineTable(2048));
    expectTable(FPNLookupTable::ArcSine, FPNLookupTableWriter::BuildArcSineTable(2048));
    EXPECT_THAT([] { FPNLookupTableWriter::BuildSineTable(1); },
                ThrowsMessage<ArgumentException>("count must greater than one"));

    std::ostringstream text;
    FPNLookupTableWriter::WriteTable(text, "Some", std::vector<uint64_t>{1, 2}, "  ", " ");
    EXPECT_EQ(text.str(),
              "  #pragma region Some\n"
              "  static constexpr int64_t Some[] =\n"
              "  {\n"
              "   int64_t(1ull >> (FixedPointNumber::MaxBitPrecision - FixedPointNumber::FractionalBits)),\n"
              "   int64_t(2ull >> (FixedPointNumber::MaxBitPrecision - FixedPointNumber::FractionalBits))\n"
              "  };\n"
              "  #pragma endregion Some\n");
    EXPECT_THROW(FPNLookupTableWriter::WriteTable(text, "Some", {}, "", ""), ArgumentException);
    EXPECT_THROW(FPNLookupTableWriter::CreateLookupTable("/no/such/folder/table.h"), IOException);
}

} // namespace
} // namespace Qz::Core::Math
