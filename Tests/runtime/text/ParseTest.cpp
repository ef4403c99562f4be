#include "runtime/text/Parse.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace Qz {
namespace {

TEST(Parse, ReadsWholeNumbers) {
    EXPECT_EQ(Parse<int32_t>(" -2147483648\n"), INT32_MIN);
    EXPECT_EQ(Parse<uint64_t>("+18446744073709551615"), UINT64_MAX);
    EXPECT_EQ(Parse<uint8_t>("-0"), 0);
    for (const char* text : {"", "-", "1.0", "1,000", "0x10", "1 2", "--1"}) {
        EXPECT_THROW(Parse<int32_t>(text), FormatException) << text;
        EXPECT_FALSE(TryParse<int32_t>(text)) << text;
    }
    for (const char* text : {"2147483648", "-2147483649", "99999999999999999999"})
        EXPECT_THROW(Parse<int32_t>(text), OverflowException) << text;
    EXPECT_THROW(Parse<uint8_t>("-1"), OverflowException);
    try {
        Parse<int16_t>("32768");
        FAIL();
    } catch (const OverflowException& failure) {
        EXPECT_EQ(failure.Message(), "Value was either too large or too small for an Int16.");
    }
}

TEST(Parse, ReadsFloats) {
    EXPECT_EQ(Parse<double>("1,234.5"), 1234.5);
    EXPECT_EQ(Parse<double>(" +.5e1 "), 5);
    EXPECT_EQ(Parse<float>("-0.1"), -0.1f);
    EXPECT_EQ(Parse<double>("-Infinity"), -std::numeric_limits<double>::infinity());
    EXPECT_TRUE(std::isnan(Parse<double>("NaN")));
    EXPECT_EQ(Parse<double>("1e-400"), 0);
    EXPECT_THROW(Parse<double>("1e400"), OverflowException);
    for (const char* text : {"", ".", "-", "+-1", "inf", "nan", "0x1p3", "1e", "1.2.3", "1.5,0", ",5"})
        EXPECT_FALSE(TryParse<double>(text)) << text;
}

TEST(Parse, ReadsBooleans) {
    EXPECT_TRUE(Parse<bool>(" true "));
    EXPECT_FALSE(Parse<bool>("FALSE"));
    EXPECT_THROW(Parse<bool>("1"), FormatException);
}

} // namespace
} // namespace Qz
