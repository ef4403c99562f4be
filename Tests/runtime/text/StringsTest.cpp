#include "runtime/text/Strings.h"
#include "runtime/text/Collation.h"
#include "runtime/text/Utf.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

namespace Qz {
namespace {

using testing::ElementsAre;

TEST(Utf, ConvertsBetweenUtf8AndUtf16) {
    const std::string text = "aé€😀";
    EXPECT_EQ(ToUtf16(text), u"aé€😀");
    EXPECT_EQ(ToUtf8(u"aé€😀"), text);
    EXPECT_EQ(CountUtf16(text), 5);
    EXPECT_EQ(CutToUtf16Units(text, 3), "aé€");
    EXPECT_EQ(CutToUtf16Units(text, 4), "aé€");
    EXPECT_EQ(CutToUtf16Units(text, 5), text);
    EXPECT_EQ(CutToUtf16Units(text, 0), "");
}

TEST(Utf, ReplacesMalformedSequences) {
    EXPECT_EQ(ToUtf16("\x80"), u"\uFFFD");
    EXPECT_EQ(ToUtf16("a\xE2\x82"), u"a\uFFFD");               // incomplete
    EXPECT_EQ(ToUtf16("\xE2\x82z"), u"\uFFFDz");               // incomplete
    EXPECT_EQ(ToUtf16("\xC0\xAF"), u"\uFFFD\uFFFD");           // overlong
    EXPECT_EQ(ToUtf16("\xED\xA0\x80"), u"\uFFFD\uFFFD\uFFFD"); // a surrogate
    EXPECT_EQ(ToUtf16("\xF4\x90\x80\x80"), u"\uFFFD\uFFFD\uFFFD\uFFFD");
    const char16_t lone[] = {0xD83D, u'x', 0xDE00};
    EXPECT_EQ(ToUtf8({lone, 3}), "\uFFFDx\uFFFD");
}

TEST(Strings, SplitsJoinsReplacesAndTrims) {
    EXPECT_THAT(Split("a,,b,", ','), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(Split("", ','), ElementsAre(""));
    EXPECT_EQ(Join(std::vector{1, 2, 3}, ", "), "1, 2, 3");
    EXPECT_EQ(Join(std::vector<std::string>{}, ", "), "");
    EXPECT_EQ(Replace("aXXbXX", "XX", "Y"), "aYbY");
    EXPECT_EQ(Replace("ab", "", "Y"), "ab");
    EXPECT_EQ(Trim(" \t\u00A0a b\u2003\n"), "a b");
    EXPECT_EQ(Trim(" \n"), "");
    EXPECT_EQ(Trim("^^a^b^", "^"), "a^b");
    EXPECT_EQ(Trim("^^", "^"), "");
    EXPECT_TRUE(IsBlank(" \u3000"));
    EXPECT_FALSE(IsBlank("."));
}

TEST(Strings, ConvertsOrIgnoresCase) {
    EXPECT_EQ(ToUpper("straße, élan, ÿ, ſ, дом, ώ"), "STRAßE, ÉLAN, Ÿ, ſ, ДОМ, Ώ");
    EXPECT_EQ(ToLower("ÉLAN, Ÿ, ДОМ, Ώ, ×"), "élan, ÿ, дом, ώ, ×");
    EXPECT_TRUE(EqualsIgnoringCase("Élan", "éLAN"));
    EXPECT_FALSE(EqualsIgnoringCase("elan", "elan "));
    EXPECT_FALSE(EqualsIgnoringCase("elan ", "elan"));
    EXPECT_TRUE(StartsWithIgnoringCase("Wild Card", "wILD"));
    EXPECT_FALSE(StartsWithIgnoringCase("Wi", "Wild"));
    EXPECT_TRUE(ContainsIgnoringCase("a WARNING b", "warning"));
    EXPECT_FALSE(ContainsIgnoringCase("a warn", "warning"));
    EXPECT_EQ(HashIgnoringCase()("ÉLAN"), HashIgnoringCase()("élan"));
}

TEST(Collation, SortsNamesInAFixedOrder) {
    const std::vector<std::string> ordered{"",   "_a",     "_B",    "1",     "10",    "2",     "a",     "A",
                                           "ab", "Ab",     "AB",    "apfel", "Apfel", "äpfel", "Äpfel", "apfelmus",
                                           "b",  "file_1", "file1", "z",     "Z",     "ω",     "дом"};
    std::vector<std::string> sorted(ordered.rbegin(), ordered.rend());
    std::sort(sorted.begin(), sorted.end(), InNameOrder());
    EXPECT_EQ(sorted, ordered);
    EXPECT_TRUE(CompareNamesIgnoringCase("Title", "tITLE") == 0);
    EXPECT_TRUE(CompareNamesIgnoringCase("a", "B") < 0);
    EXPECT_TRUE(CompareNames("\x01", "\x02") != 0);
}

} // namespace
} // namespace Qz
