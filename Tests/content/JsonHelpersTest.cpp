#include "content/JsonHelpers.h"

#include "runtime/text/TimeText.h"

#include <gtest/gtest.h>

namespace Qz::DeferredSim {
namespace {

using Core::Math::FixedPointNumber;

// Returns the converted value as text, or "-" if it can't be converted.
template<class T> std::string Convert(const JsonValue& value) {
    T result{};
    return JsonHelpers::TryConvert(value, result) ? TextOf(result) : "-";
}

TEST(JsonHelpers, ConvertScalars) {
    struct Case {
        const char* json;
        const char *text, *boolean, *byte, *integer, *word, *real, *fixedPoint;
    };
    for (const Case& c : std::initializer_list<Case>{
             {"5", "-", "-", "5", "5", "5", "5", "5"},
             {"5.0", "-", "-", "-", "-", "-", "5", "5"},
             {"\" 5 \"", " 5 ", "-", "5", "5", "5", "5", "-"},
             {"-1", "-", "-", "-", "-1", "-", "-1", "-1"},
             {"256", "-", "-", "-", "256", "256", "256", "256"},
             {"4294967295", "-", "-", "-", "-", "4294967295", "4.294967E+09", "4294967295"},
             {"4294967296", "-", "-", "-", "-", "-", "4.294967E+09", "-"},
             {"true", "-", "True", "-", "-", "-", "1", "-"},
             {"\"FALSE\"", "FALSE", "False", "-", "-", "-", "-", "-"},
             {"null", "-", "-", "-", "-", "-", "0", "-"},
             {"[5]", "-", "-", "-", "-", "-", "-", "-"},
         }) {
        const JsonValue value = JsonValue::Parse(c.json);
        EXPECT_EQ(Convert<std::string>(value), c.text) << c.json;
        EXPECT_EQ(Convert<bool>(value), c.boolean) << c.json;
        EXPECT_EQ(Convert<uint8_t>(value), c.byte) << c.json;
        EXPECT_EQ(Convert<int32_t>(value), c.integer) << c.json;
        EXPECT_EQ(Convert<uint32_t>(value), c.word) << c.json;
        EXPECT_EQ(Convert<float>(value), c.real) << c.json;
        EXPECT_EQ(Convert<FixedPointNumber>(value), c.fixedPoint) << c.json;
    }
}

TEST(JsonHelpers, ReadTimeSpansWithUnits) {
    const std::pair<JsonValue, const char*> cases[] = {
        {"1h30m", "01:30:00"},
        {"1h 30m", "01:30:00"},
        {"1h,30m", "-"},
        {"90", "-"},
        {90, "-"},
        {0, "00:00:00"},
        {"0", "00:00:00"},
        {"-2d", "-2.00:00:00"},
        {"1.5s", "00:00:01.5000000"},
        {"5ms", "00:00:00.0050000"},
        {"5m", "00:05:00"},
        {"0.0004s", "00:00:00"},
        {"0.0005s", "00:00:00.0010000"},
        {"5", "-"},
        {"h", "-"},
        {"", "-"},
    };
    for (const auto& [value, expected] : cases) EXPECT_EQ(Convert<TimeSpan>(value), expected) << value.ToJson();
    TimeSpan span;
    EXPECT_THROW(JsonHelpers::TryConvert("99999999999d", span), OverflowException);
}

TEST(JsonHelpers, ReadDatesInUniversalTime) {
    DateTime date;
    ASSERT_TRUE(JsonHelpers::TryConvert("2021-03-04", date));
    EXPECT_EQ(date, DateTime({2021, 3, 4}));
    ASSERT_TRUE(JsonHelpers::TryConvert("2021-03-04 10:30", date));
    EXPECT_EQ(date, DateTime({2021, 3, 4, 10, 30}));
    for (const char* refused : {"soon", "2021-03-04 10:30 +02:00"})
        EXPECT_FALSE(JsonHelpers::TryConvert(refused, date));
}

} // namespace
} // namespace Qz::DeferredSim
