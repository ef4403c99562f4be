#include "slots/scene/NumberTexts.h"

#include <gtest/gtest.h>

namespace ZodaDerira2 {
namespace {

TEST(NumberTextsTest, ShortensNumbersToTheGivenLength) {
    const CultureScope scope(InvariantCulture());
    const struct {
        const char* number;
        int32_t chars;
        const char* text;
    } cCases[] = {{"999", 4, "999"},
                  {"1000", 4, "1.0K"},
                  {"1000", 5, "1.00K"},
                  {"12999", 5, "12.9K"},
                  {"12999", 4, "12K"},
                  {"999999", 4, "999K"},
                  {"-5000", 4, "-5000"},
                  {"0.5", 4, "0.5"},
                  {"1000000", 4, "1.0M"},
                  {"1234567", -1, "1,234,567"},
                  {"999999999999999999", 4, "999Q"},
                  {"1000000000000000000", 4, ""},
                  {"1250", 2'000'000'000, "1.250000000000000000000000000K"},
                  {"1250", INT32_MIN, "1K"}};
    for (const auto& [number, chars, text] : cCases)
        EXPECT_EQ(FormatNumberToCharacters(Decimal::Parse(number), chars), text) << number;

    const auto shortOf = [](int64_t number, bool punctuation) {
        return FormatNumberShort(number, 1'000, 1'000'000, 1'000'000'000, punctuation);
    };
    EXPECT_EQ(shortOf(1'234'567, false), "1M");
    EXPECT_EQ(shortOf(1'234'567, true), "1.2M");
    EXPECT_EQ(shortOf(250'000, true), "250K");
    EXPECT_EQ(shortOf(1'050, true), "1K");
    EXPECT_EQ(shortOf(999, true), "999");

    const std::pair<int64_t, const char*> cSimple[] = {{0, ""},
                                                       {99'999, "99,999"},
                                                       {150'000, "150K"},
                                                       {1'500'000, "1.5M"},
                                                       {2'000'000'000, "2B"},
                                                       {3'000'000'000'000, "3T"}};
    for (const auto& [number, text] : cSimple) EXPECT_EQ(SimpleFormatNumber(number), text);
}

TEST(NumberTextsTest, FormatsOrdinalsAndShortensNames) {
    const CultureScope scope(InvariantCulture());
    const std::pair<int64_t, const char*> cOrdinals[] = {{0, "0"},     {1, "1st"},     {2, "2nd"},       {3, "3rd"},
                                                         {11, "11th"}, {111, "111th"}, {1001, "1,001st"}};
    for (const auto& [number, text] : cOrdinals) EXPECT_EQ(AddOrdinal(number), text);

    EXPECT_EQ(FirstNameLastInitial("Cher"), "Cher");
    EXPECT_EQ(FirstNameLastInitial("Anna Maria Smith"), "Anna Maria S.");
    EXPECT_EQ(FirstNameLastInitial("Ann Lee Lee"), "Ann L.L.");
    EXPECT_EQ(FirstNameLastInitial("Christopher Robin", 8), "Chris R.");
    EXPECT_EQ(FirstNameLastInitial("Åsa", 2), "Ås");
    EXPECT_EQ(Capitalize("élan"), "Élan");
}

TEST(NumberTextsTest, WritesLargeNumbersWithAUnit) {
    struct {
        int64_t number;
        const char *shortForm, *fromThousands, *whole;
    } cases[] = {{999, "999", "999", "999"},
                 {12'345, "12,345", "12.34K", "12K"},
                 {999'999, "999,999", "1,000K", "1,000K"},
                 {12'345'678, "12,345,678", "12.35M", "12M"},
                 {123'456'789, "123.46M", "123.46M", "123M"},
                 {1'234'567'890, "1,234.57M", "1.23B", "1B"},
                 {1'234'567'890'123, "1,234.57B", "1.23T", "1T"},
                 {-5, "NA", "NA", "NA"}};
    for (const auto& [number, shortForm, fromThousands, whole] : cases) {
        EXPECT_EQ(FormatShort(number, 2), shortForm);
        EXPECT_EQ(FormatShort(number, 2, true), fromThousands);
        EXPECT_EQ(FormatShort(number, 0, true), whole);
    }
    EXPECT_EQ(FormatShort(123'456'789, 2, false, true), "123.46 M");
}

} // namespace
} // namespace ZodaDerira2
