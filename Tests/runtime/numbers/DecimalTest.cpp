#include "runtime/numbers/Decimal.h"

#include "runtime/Exception.h"
#include "runtime/text/Text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

namespace Qz {
namespace {

using testing::Throws;
using testing::ThrowsMessage;

Decimal D(std::string_view text) { return Decimal::Parse(text); }

constexpr const char* cMax = "79228162514264337593543950335";

TEST(Decimal, ArithmeticKeepsDecimalPlacesAndRoundsHalfToEven) {
    struct Case {
        const char *left, *operation, *right, *result;
    };
    const Case cases[] = {
        {"1.50", "+", "0.5", "2.00"},
        {"-1", "+", "1.0", "0.0"},
        {"79228162514264337593543950335", "+", "0.5", "overflow"}, // half rounds up, because the maximum is odd
        {"79228162514264337593543950335", "+", "0.4", "79228162514264337593543950335"},
        {"7922816251426433759354395033.5", "+", "0.1", "7922816251426433759354395034"}, // 96 bits can't hold …033.6
        {"1", "-", "0.0000000000000000000000000001", "0.9999999999999999999999999999"},
        {"1.20", "*", "-0.5", "-0.600"},
        {"79228162514264337593543950335", "*", "1.0", "79228162514264337593543950335"},
        {"0.00000000000005", "*", "0.00000000000001", "0.0000000000000000000000000005"},
        {"0.00000000000005", "*", "0.000000000000001", "0.0000000000000000000000000000"}, // half to even
        {"0.00000000000015", "*", "0.000000000000001", "0.0000000000000000000000000002"},
        {"39614081257132168796771975168", "*", "2", "overflow"},
        {"1", "/", "3", "0.3333333333333333333333333333"},
        {"2", "/", "3", "0.6666666666666666666666666667"},
        {"6.00", "/", "2", "3.00"},
        {"7", "/", "0.20", "35"},
        {"6", "/", "0.002", "3000"},
        {"79228162514264337593543950335", "/", "10", "7922816251426433759354395033.5"},
        {"79228162514264337593543950335", "/", "0.1", "overflow"},
        {"1", "/", "0.00", "zero"},
        {"-5.5", "%", "2", "-1.5"},
        {"5.5", "%", "-0.004", "0.000"},
        {"79228162514264337593543950335", "%", "0.0000000000000000000000000003", "0.0000000000000000000000000000"},
        {"1.5", "%", "2.00", "1.5"},
        {"1", "%", "0", "zero"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.left) + " " + c.operation + " " + c.right);
        auto compute = [&] {
            Decimal left = D(c.left), right = D(c.right);
            switch (c.operation[0]) {
            case '+': return left + right;
            case '-': return left - right;
            case '*': return left * right;
            case '/': return left / right;
            default: return left % right;
            }
        };
        if (std::string_view(c.result) == "overflow")
            EXPECT_THAT(compute,
                        ThrowsMessage<OverflowException>("Value was either too large or too small for a Decimal."));
        else if (std::string_view(c.result) == "zero")
            EXPECT_THAT(compute, Throws<DivideByZeroException>());
        else
            EXPECT_EQ(compute().ToString(), c.result);
    }
}

TEST(Decimal, IsComparedByValue) {
    const char* ascending[] = {
        "-79228162514264337593543950335", "-1.51", "-1.5",  "-0.0000000000000000000000000001", "0",
        "0.0000000000000000000000000001", "1.5",   "1.501", "79228162514264337593543950335"};
    for (size_t i = 0; i < std::size(ascending); ++i)
        for (size_t j = 0; j < std::size(ascending); ++j)
            EXPECT_EQ(D(ascending[i]) <=> D(ascending[j]), i <=> j) << ascending[i] << " and " << ascending[j];

    EXPECT_EQ(D("1.5"), D("1.5000000000000000000000"));
    EXPECT_EQ(D("1.5").GetHashCode(), D("1.5000000000000000000000").GetHashCode());
    Decimal negativeZero = Decimal::FromBits({0, 0, 0, std::numeric_limits<int32_t>::min()});
    EXPECT_EQ(negativeZero, Decimal::Zero);
    EXPECT_EQ(negativeZero.GetHashCode(), Decimal::Zero.GetHashCode());
    EXPECT_EQ(negativeZero.ToString(), "0");
}

TEST(Decimal, Rounds) {
    struct Case {
        const char *value, *floor, *ceiling, *truncated, *rounded, *toOneDigit;
    };
    const Case cases[] = {
        {"2.50", "2", "3", "2", "2", "2.5"},       {"-2.55", "-3", "-2", "-2", "-3", "-2.6"},
        {"-0.45", "-1", "0", "0", "0", "-0.4"},    {"3", "3", "3", "3", "3", "3"},
        {"-3.00", "-3", "-3", "-3", "-3", "-3.0"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Decimal::Floor(D(c.value)).ToString(), c.floor) << c.value;
        EXPECT_EQ(Decimal::Ceiling(D(c.value)).ToString(), c.ceiling) << c.value;
        EXPECT_EQ(Decimal::Truncate(D(c.value)).ToString(), c.truncated) << c.value;
        EXPECT_EQ(Decimal::Round(D(c.value)).ToString(), c.rounded) << c.value;
        EXPECT_EQ(Decimal::Round(D(c.value), 1).ToString(), c.toOneDigit) << c.value;
    }
    EXPECT_THROW(Decimal::Round(1, 29), ArgumentOutOfRangeException);
}

TEST(Decimal, ConvertsFromDoubleAndFloatBySignificantDigits) {
    struct Case {
        double value;
        const char *fromDouble, *fromFloat;
    };
    const Case cases[] = {
        {0.1, "0.1", "0.1"},
        {-2.5, "-2.5", "-2.5"},
        {3.14159265358979323, "3.14159265358979", "3.141593"},
        {16777217, "16777217", "16777220"},
        {1e20, "100000000000000000000", "100000000000000000000"},
        {1e-28, "0.0000000000000000000000000001", "0.0000000000000000000000000001"},
        {1e-30, "0", "0"},
        {7.9e28, "79000000000000000000000000000", "79000000000000000000000000000"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Decimal(c.value).ToString(), c.fromDouble);
        EXPECT_EQ(Decimal(static_cast<float>(c.value)).ToString(), c.fromFloat);
    }
    for (double value :
         {1e29, -0x1p96, std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()})
        EXPECT_THAT([&] { return Decimal(value); },
                    ThrowsMessage<OverflowException>("Value was either too large or too small for a Decimal."));
    EXPECT_EQ(static_cast<double>(D("-1234.5600")), -1234.56);
    EXPECT_EQ(static_cast<float>(D(cMax)), 0x1p96f);
}

template<class T> void ExpectRange(const char* type) {
    Decimal low = std::numeric_limits<T>::min(), high = std::numeric_limits<T>::max();
    EXPECT_EQ(static_cast<T>(low - D("0.9")), std::numeric_limits<T>::min());
    EXPECT_EQ(static_cast<T>(high + D("0.9")), std::numeric_limits<T>::max());
    std::string message = std::string("Value was either too large or too small for ") + type + ".";
    EXPECT_THAT([&] { return static_cast<T>(low - 1); }, ThrowsMessage<OverflowException>(message));
    EXPECT_THAT([&] { return static_cast<T>(high + 1); }, ThrowsMessage<OverflowException>(message));
}

TEST(Decimal, ConvertsToIntegersWithinTheirRange) {
    ExpectRange<uint8_t>("an unsigned byte");
    ExpectRange<int8_t>("a signed byte");
    ExpectRange<char16_t>("a character");
    ExpectRange<int16_t>("an Int16");
    ExpectRange<uint32_t>("a UInt32");
    ExpectRange<int64_t>("an Int64");
    ExpectRange<uint64_t>("a UInt64");
}

TEST(Decimal, ReadsText) {
    struct Case {
        const char *text, *value;
    };
    const Case cases[] = {
        {" -1.50\t", "-1.50"},
        {"+.5", "0.5"},
        {"7.", "7"},
        {"1,234,567.8", "1234567.8"},
        {"-0.0", "0.0"},
        {"0.00000000000000000000000000005", "0.0000000000000000000000000000"},
        {"0.000000000000000000000000000050001", "0.0000000000000000000000000001"},
        {"7922816251426433759354395033.55", "7922816251426433759354395034"},
    };
    for (const Case& c : cases) EXPECT_EQ(D(c.text).ToString(), c.value) << c.text;

    Decimal result = 5;
    for (const char* text : {"", " ", "-", ".", "1e5", "1.2.3", "1 2", "--1", "0x1", "1.5,0"}) {
        EXPECT_THROW(D(text), FormatException) << text;
        EXPECT_FALSE(Decimal::TryParse(text, result)) << text;
    }
    EXPECT_EQ(result, 0);
    EXPECT_THROW(D("79228162514264337593543950336"), OverflowException);
    EXPECT_THROW(D("79228162514264337593543950335.5"), OverflowException);
}

TEST(Decimal, AppliesFormatStrings) {
    EXPECT_EQ(TextOf(D("-1234.50")), "-1234.50");
    EXPECT_EQ(TextOf(D("-1234.565"), "N2"), "-1,234.57");
    EXPECT_EQ(TextOf(D("0.004"), "F1"), "0.0");
}

TEST(Decimal, IsStoredInFourWords) {
    std::array<int32_t, 4> bits = {-1, 2, 3, std::numeric_limits<int32_t>::min() | 28 << 16};
    Decimal value = Decimal::FromBits(bits);
    EXPECT_EQ(value.ToString(), "-0.0000000055340232234013556735");
    EXPECT_EQ(value.ToBits(), bits);
    EXPECT_THROW(Decimal::FromBits({1, 0, 0, 29 << 16}), ArgumentException);
    EXPECT_THROW(Decimal::FromBits({1, 0, 0, 1}), ArgumentException);
}

} // namespace
} // namespace Qz
