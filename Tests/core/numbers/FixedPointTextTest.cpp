#include "core/numbers/FixedPointNumber.h"

#include "runtime/text/Culture.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using N = FixedPointNumber;

TEST(FixedPointText, ExactStringsParseBackToTheSameNumber) {
    struct Case {
        N number;
        const char* text;
    };
    const Case cases[] = {
        {N::Zero, "0"},
        {N(-1.25), "-1.25"},
        {N::CreateRaw(1), "0.000000000931322574615478515625"},
        {N::Pi, "3.14159265346825122833251953125"},
        {N::MaxValue, "4294967295.999999999068677425384521484375"},
        {N::MinValue, "-4294967296"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.number.ToExactString(), c.text);
        N result;
        EXPECT_TRUE(N::TryParse(c.text, result)) << c.text;
        EXPECT_EQ(result, c.number) << c.text;
    }
}

TEST(FixedPointText, ReadsPlainDecimals) {
    struct Case {
        const char* text;
        int64_t raw;
    };
    const Case cases[] = {
        {"0.1", 107374182}, // text is truncated, but the double 0.1 is rounded up
        {"3.14159265358979323846", N::PiL},
        {"0.0000000009313225746154785156249", 0},
        {"+007.", 7 * N::OneL},
        {"-.5", -N::OneL / 2},
        {"-0", 0},
        {"-", 0},
        {".", 0},
        {"+.", 0},
    };
    for (const Case& c : cases) {
        N result = N::One;
        EXPECT_TRUE(N::TryParse(c.text, result)) << c.text;
        EXPECT_EQ(result.Raw(), c.raw) << c.text;
    }
    for (const char* text : {"", " 1", "1e5", "1,5", "1.2.3", "--1", "1-", "4294967296", "-4294967296.000000001",
                             "99999999999999999999", "18446744073709551617"}) {
        N result = N::One;
        EXPECT_FALSE(N::TryParse(text, result)) << text;
        EXPECT_EQ(result, N::Zero) << text;
    }
}

TEST(FixedPointText, ToStringFormatsLikeADouble) {
    const Culture& invariant = InvariantCulture();
    const Culture& german = FindCulture("de-DE");
    EXPECT_EQ(N(0.1).ToString({}, invariant), "0.100000000558794");
    EXPECT_EQ(N(100).ToString({}, german), "100");
    EXPECT_EQ(N(1234.5).ToString("N2", german), "1.234,50");

    EXPECT_EQ(N(1.5).ToString(2, true, invariant), "1.5");
    EXPECT_EQ(N(20).ToString(2, true, invariant), "20");
    EXPECT_EQ(N(20).ToString(0, true, invariant), "20");
    EXPECT_EQ(N(0.001).ToString(2, true, invariant), "0");
    EXPECT_EQ(N(2).ToString(2, false, invariant), "2.00");
    EXPECT_EQ(N(2).ToString(2, true, german), "2,00");
}

} // namespace
} // namespace Qz::Core::Math
