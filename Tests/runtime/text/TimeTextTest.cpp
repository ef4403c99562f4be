#include "runtime/text/TimeText.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz {
namespace {

const DateTime cMoment({2021, 3, 4, 17, 6, 7, 1'200'000}, DateTimeKind::Utc);

TEST(TimeText, WritesDatesAndTimes) {
    const Culture &english = FindCulture("en-US"), &french = FindCulture("fr-FR"), &spanish = FindCulture("es-ES");
    const struct {
        const char* style;
        const Culture& culture;
        const char* expected;
    } cases[] = {
        {"", InvariantCulture(), "03/04/2021 17:06:07"},
        {"g", english, "3/4/2021 5:06 PM"},
        {"D", french, "jeudi 4 mars 2021"},
        {"f", spanish, "jueves, 4 de marzo de 2021 17:06"},
        {"d", FindCulture("de-DE"), "04.03.2021"},
        {"m", english, "March 4"},
        {"o", french, "2021-03-04T17:06:07.1200000Z"},
        {"s", french, "2021-03-04T17:06:07"},
        {"R", french, "Thu, 04 Mar 2021 17:06:07 GMT"},
        {"yyyy-MM-dd HH:mm:ss.fffffffZ", InvariantCulture(), "2021-03-04 17:06:07.1200000Z"},
        {"yyyy/MM/dd hh:mm:ss.fffffff", InvariantCulture(), "2021/03/04 05:06:07.1200000"},
        {"yy-MM-dd", InvariantCulture(), "21-03-04"},
        {"ddd d MMM, h tt 'o''clock' \\d", InvariantCulture(), "Thu 4 Mar, 5 PM oclock d"},
        {"ss.FFF zzz", InvariantCulture(), "07.12 +00:00"},
        {"%d", InvariantCulture(), "4"},
    };
    for (const auto& c : cases) EXPECT_EQ(TextOf(cMoment, c.style, c.culture), c.expected) << c.style;
    EXPECT_EQ(TextOf(DateTime({1, 1, 1, 0, 5, 0}), "h:mm ss.FF K"), "12:05 00 ");
    EXPECT_THROW(TextOf(cMoment, "Q"), FormatException);
    EXPECT_THROW(TextOf(cMoment, "yyyy 'open"), FormatException);
}

TEST(TimeText, WritesSpans) {
    const TimeSpan span = TimeSpan::FromDays(1) + TimeSpan::FromSeconds(7384.5);
    EXPECT_EQ(TextOf(span), "1.02:03:04.5000000");
    EXPECT_EQ(TextOf(-span), "-1.02:03:04.5000000");
    EXPECT_EQ(TextOf(TimeSpan::FromMinutes(5)), "00:05:00");
    EXPECT_EQ(TextOf(TimeSpan::MinValue), "-10675199.02:48:05.4775808");
    EXPECT_EQ(TextOf(span, "g", FindCulture("fr-FR")), "1:2:03:04,5");
    EXPECT_EQ(TextOf(span, "hh\\:mm' h'"), "02:03 h");
    EXPECT_THROW(TextOf(span, "hh:mm"), FormatException);
}

TEST(TimeText, ReadsDatesAndTimes) {
    const DateTime minute({2021, 3, 4, 17, 6, 0});
    const struct {
        const char* text;
        DateTime expected;
        DateTimeKind kind = DateTimeKind::Unspecified;
    } cases[] = {
        {"2021-03-04T17:06:07.12Z", cMoment, DateTimeKind::Utc},
        {"3/4/2021 17:06", minute},
        {" 03/04/2021 5:06 pm ", minute},
        {"3/4/21 5:06PM", minute},
        {"Thu, 04 Mar 2021 17:06:00 GMT", minute, DateTimeKind::Utc},
        {"March 4, 2021 17:06", minute},
        {"2021-03-04 19:06+02:00", minute, DateTimeKind::Utc},
        {"2021-03-04 12:06 AM", DateTime({2021, 3, 4, 0, 6, 0})},
        {"2/29/2020 0:00 GMT", DateTime({2020, 2, 29}), DateTimeKind::Utc},
        {"2020-02-29", DateTime({2020, 2, 29})},
    };
    for (const auto& c : cases) {
        const std::optional<DateTime> read = TryParse<DateTime>(c.text);
        ASSERT_TRUE(read) << c.text;
        EXPECT_EQ(TextOf(*read, "s"), TextOf(c.expected, "s")) << c.text;
        EXPECT_EQ(read->Kind(), c.kind) << c.text;
    }
    for (const char* text : {"", "today", "2021-02-29", "13/13/2021", "2021-03", "2021-03-04 25:00",
                             "2021-03-04 13:00 PM", "2021-03-04 1:2:3:4", "0001-01-01 00:00 +01:00", "3/4/2021 5:"})
        EXPECT_FALSE(TryParse<DateTime>(text)) << text;
    EXPECT_THROW(Parse<DateTime>("soon"), FormatException);
}

TEST(TimeText, ReadsAnExactPattern) {
    constexpr std::string_view pattern = "yyyy-MM-dd HH:mm:ss.fffffffZ";
    const DateTime read = ParseExact("2021-03-04 17:06:07.1200000Z", pattern);
    EXPECT_EQ(read, cMoment);
    EXPECT_EQ(read.Kind(), DateTimeKind::Utc);
    for (const char* text : {"2021-03-04 17:06:07.12Z", "2021-03-04 17:06:07.1200000", "2021-03-04 17:06:07.1200000Z ",
                             "2021-13-04 17:06:07.1200000Z", "2021-3-04 17:06:07.1200000Z",
                             "2021-03-0x 17:06:07.1200000Z", "2021-03-04 17:06:07.12000x0Z", ""})
        EXPECT_THROW(ParseExact(text, pattern), FormatException) << text;
}

TEST(TimeText, ReadsSpans) {
    for (const char* text : {"1.02:03:04.5000000", "-00:05:00", "00:00:00", "7.00:00:00", "10675199.02:48:05.4775807",
                             "-10675199.02:48:05.4775808"})
        EXPECT_EQ(TextOf(Parse<TimeSpan>(text)), text);
    EXPECT_EQ(Parse<TimeSpan>("3"), TimeSpan::FromDays(3));
    EXPECT_EQ(Parse<TimeSpan>("12:30"), TimeSpan::FromHours(12.5));
    for (const char* text : {"", "x", "1:", "1.2", "1:2:3:4", "1:2.5x"})
        EXPECT_THROW(Parse<TimeSpan>(text), FormatException) << text;
    for (const char* text : {"24:00", "0:60", "999999999", "10675199.02:48:05.4775808"})
        EXPECT_THROW(Parse<TimeSpan>(text), OverflowException) << text;
}

} // namespace
} // namespace Qz
