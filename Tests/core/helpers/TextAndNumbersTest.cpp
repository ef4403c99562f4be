#include "core/helpers/Rounding.h"
#include "core/helpers/TextHelpers.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core {
namespace {

TEST(TextHelpers, CountPlaceholdersAndFindTheHighestIndex) {
    const struct {
        const char* format;
        int32_t count, highest;
    } cases[] = {
        {"", 0, -1},      {"{", 0, -1},      {"{1}{0}", 2, 1},      {"{0:N2} {3,5}", 2, 3},
        {"{{5}}", 0, -1}, {"{{{5}", 1, -1},  {"{2} {7", 2, 2},      {"{2} {7:x", 2, 2},
        {"{2}{", 1, 2},   {"{x} {1}", 2, 1}, {"{0 {9}} {1}", 3, 1}, {"{4} }} {{", 1, 4},
    };
    for (const auto& [format, count, highest] : cases) {
        EXPECT_EQ(IndexedPlaceholderCount(format), count) << format;
        EXPECT_EQ(DetermineMaxIndexedPlaceholder(format), highest) << format;
    }
    EXPECT_THROW(DetermineMaxIndexedPlaceholder("{99999999999}"), OverflowException);
}

TEST(TextHelpers, HashTextTheSameOnAllPlatforms) {
    EXPECT_EQ(GetDeterministicHashCode("abc"), 96354);
    EXPECT_EQ(GetDeterministicHashCode(""), 0);
    EXPECT_EQ(GetDeterministicHashCode("é"), 0xE9);
    EXPECT_EQ(GetDeterministicHashCode("polygenelubricants"), INT32_MIN);
}

TEST(TextHelpers, JoinSliceAcceptsBoundsOutsideOfTheList) {
    const std::vector<std::string> three{"a", "b", "c"};
    const struct {
        ListSlice wanted;
        int32_t minCount;
        const char* expected;
    } cases[] = {{{}, 0, "a,b,c"},     {{-2, 0}, 0, "b,c"}, {{9, 0}, 2, "b,c"}, {{9, 0}, 0, ""},  {{0, -1}, 0, "a,b"},
                 {{2, 1}, 5, "a,b,c"}, {{1, 1}, 0, "b"},    {{2, 1}, 2, "b,c"}, {{0, -9}, -3, ""}};
    for (const auto& [wanted, minCount, expected] : cases)
        EXPECT_EQ(JoinSlice(three, ",", wanted, minCount), expected) << wanted.start << ", " << wanted.depth;
}

TEST(Rounding, RoundsToMultiples) {
    const struct {
        int64_t value, amount, rounded, ceiling, floor;
    } cases[] = {
        {15, 10, 20, 20, 10},     {14, 10, 10, 20, 10}, {-15, 10, -20, -10, -20},
        {-14, 10, -10, -10, -20}, {12, 5, 15, 15, 10},  {11, 5, 10, 15, 10},
        {20, 10, 20, 20, 20},     {7, 0, 0, 0, 0},      {INT64_MIN, -1, INT64_MIN, INT64_MIN, INT64_MIN},
    };
    for (const auto& [value, amount, rounded, ceiling, floor] : cases) {
        EXPECT_EQ(RoundWith(value, amount), rounded) << value;
        EXPECT_EQ(CeilingWith(value, amount), ceiling) << value;
        EXPECT_EQ(FloorWith(value, amount), floor) << value;
    }
    const DateTime time(CalendarTime{.year = 2024, .hour = 5, .minute = 1}, DateTimeKind::Utc);
    const DateTime next = Ceiling(time, TimeSpan::cTicksPerHour);
    EXPECT_EQ(next, DateTime(CalendarTime{.year = 2024, .hour = 6}));
    EXPECT_EQ(next.Kind(), DateTimeKind::Utc);
    EXPECT_THROW(Ceiling(DateTime::MaxValue, TimeSpan::cTicksPerHour), ArgumentOutOfRangeException);
}

TEST(Rounding, RoundsTowardsATarget) {
    EXPECT_EQ(RoundTowards(1.234f, 2), 1.24f);
    EXPECT_EQ(RoundTowards(1.236f, 1), 1.23f);
    EXPECT_EQ(RoundTowards(1.26f, 1.26f, 1), 1.2f);
}

} // namespace
} // namespace Qz::Core
