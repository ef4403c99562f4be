#include "runtime/Exception.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Culture.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace Qz {
namespace {

constexpr double cInfinity = std::numeric_limits<double>::infinity();

struct Case {
    std::string text;
    const char* expected;
};

void ExpectAll(std::initializer_list<Case> cases) {
    for (const Case& c : cases) EXPECT_EQ(c.text, c.expected);
}

TEST(NumberText, WritesWholeNumbers) {
    ExpectAll({
        {TextOf(0), "0"},
        {TextOf(INT64_MIN), "-9223372036854775808"},
        {TextOf(UINT64_MAX), "18446744073709551615"},
        {TextOf(int8_t{-5}), "-5"},
        {TextOf(-7, "D3"), "-007"},
        {TextOf(255, "X"), "FF"},
        {TextOf(255, "x4"), "00ff"},
        {TextOf(-1, "X8"), "FFFFFFFF"},
        {TextOf(int64_t{-1}, "X"), "FFFFFFFFFFFFFFFF"},
        {TextOf(1234567, "N0"), "1,234,567"},
        {TextOf(-1234, "N"), "-1,234.00"},
        {TextOf(100, "N0"), "100"},
        {TextOf(5, "F3"), "5.000"},
        {TextOf(12345, "G2"), "1.2E+04"},
        {TextOf(12345, "E2"), "1.23E+004"},
        {TextOf(0, "E1"), "0.0E+000"},
    });
}

TEST(NumberText, WritesFloatsWithTheirSignificantDigits) {
    ExpectAll({
        {TextOf(0.1 + 0.2), "0.3"},
        {TextOf(0.1 + 0.2, "R"), "0.30000000000000004"},
        {TextOf(107374183.0 / (1 << 30)), "0.100000000558794"},
        {TextOf(1.0), "1"},
        {TextOf(-0.0), "0"},
        {TextOf(123456789012345.0), "123456789012345"},
        {TextOf(1e15), "1E+15"},
        {TextOf(0.0001), "0.0001"},
        {TextOf(0.00001234), "1.234E-05"},
        {TextOf(0.00001234, "g2"), "1.2e-05"},
        {TextOf(5e-324, "R"), "5E-324"},
        {TextOf(0.1f), "0.1"},
        {TextOf(16777216.0f), "1.677722E+07"},
        {TextOf(16777216.0f, "R"), "16777216"},
        {TextOf(cInfinity), "Infinity"},
        {TextOf(-cInfinity, "N2"), "-Infinity"},
        {TextOf(std::nan("")), "NaN"},
    });
}

TEST(NumberText, RoundsHalvesAwayFromZero) {
    ExpectAll({
        {TextOf(2.675, "F2"), "2.68"},
        {TextOf(-0.125, "N2"), "-0.13"},
        {TextOf(9.995, "F2"), "10.00"},
        {TextOf(0.005, "F2"), "0.01"},
        {TextOf(0.004, "F2"), "0.00"},
        {TextOf(-0.004, "F2"), "0.00"},
        {TextOf(999999.5, "N0"), "1,000,000"},
        {TextOf(0.5, "F0"), "1"},
        {TextOf(0.1234, "P1"), "12.3 %"},
    });
}

TEST(NumberText, WritesDecimalsWithAllTheirDigits) {
    const Decimal price = Decimal::Parse("1234.50");
    ExpectAll({
        {TextOf(price), "1234.50"},
        {TextOf(Decimal::Parse("0.00")), "0.00"},
        {TextOf(price, "N1"), "1,234.5"},
        {TextOf(price, "#,0.###"), "1,234.5"},
        {TextOf(Decimal::Parse("-0.05"), "F1"), "-0.1"},
        {TextOf(Decimal::MaxValue, "F0"), "79228162514264337593543950335"},
        {TextOf(price, {}, FindCulture("de-DE")), "1234,50"},
    });
}

TEST(NumberText, FollowsPatterns) {
    ExpectAll({
        {TextOf(1234567, "#,##0"), "1,234,567"},
        {TextOf(1234567, "##,#0"), "1,234,567"},
        {TextOf(7, "##,#0"), "7"},
        {TextOf(0, "#,###0"), "0"},
        {TextOf(0, "#"), ""},
        {TextOf(0.5, "#.#"), ".5"},
        {TextOf(12.0, "0.#"), "12"},
        {TextOf(12.25, "0.#"), "12.3"},
        {TextOf(1.5, "0.00 MB"), "1.50 MB"},
        {TextOf(59.6, "0."), "60"},
        {TextOf(42, "000.0"), "042.0"},
        {TextOf(0.256, "0.##%"), "25.6%"},
        {TextOf(1234567, "0,.0k"), "1234.6k"},
        {TextOf(12345678.0, "#,0,,M"), "12M"},
        {TextOf(5551234567, "(###) ###-####"), "(555) 123-4567"},
        {TextOf(-5, "0.0"), "-5.0"},
        {TextOf(-5, "0;(0);none"), "(5)"},
        {TextOf(0, "0;(0);none"), "none"},
        {TextOf(-0.001, "0.0;(0.0);none"), "none"},
        {TextOf(-5, "0;;none"), "-5"},
        {TextOf(5, "'#'0\\0\"x\""), "#50x"},
        {TextOf(12345, "0.00E+00"), "1.23E+04"},
        {TextOf(0.00012, "0.0e0"), "1.2e-4"},
    });
}

TEST(NumberText, FollowsTheCulture) {
    const Culture &english = FindCulture("en-US"), &french = FindCulture("fr-FR"), &german = FindCulture("de-DE");
    ExpectAll({
        {TextOf(1234.5, "N2", german), "1.234,50"},
        {TextOf(1234567, "##,#0", french), "1\u00A0234\u00A0567"},
        {TextOf(0.5, {}, french), "0,5"},
        {TextOf(-1234.5, "C", english), "-$1,234.50"},
        {TextOf(1234.5, "C0", german), "1.235\u00A0€"},
    });
}

TEST(NumberText, ThrowsIfTheStyleDoesntFitTheNumber) {
    EXPECT_THROW(TextOf(1.5, "D2"), FormatException);
    EXPECT_THROW(TextOf(1.5, "X"), FormatException);
    EXPECT_THROW(TextOf(1, "Q"), FormatException);
}

} // namespace
} // namespace Qz
