#include "core/localization/QzLocale.h"
#include "core/localization/Translated.h"
#include "core/numbers/FixedPointNumber.h"
#include "runtime/io/Files.h"
#include "toolkit/localization/FileIO.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace Qz::Core {
namespace {

using Text = Ref<LocalizedString>;

class LocalizedStringTest : public testing::Test {
protected:
    void SetUp() override {
        LocalizedString::Table().Clear();
        LocalizedString::SetLocaleCultureInfo(FindCulture("en-US"));
    }
    void TearDown() override {
        LocalizedString::Table().Clear();
        LocalizedString::MarkInvalidStrings = false;
    }

    static void Translate(std::string_view source, std::string_view translation) {
        LocalizedString::LoadLocFromCSV(Format("\"{0}\",\"{1}\"", LocalizedString::ComputeHash(source), translation));
    }
};

TEST_F(LocalizedStringTest, FindsTextsByTheirId) {
    const Text abc = LocalizedString::CreateFromRaw("abc");
    EXPECT_EQ(abc->ID(), -1739587184);
    EXPECT_EQ(TextOf(abc), "abc");
    EXPECT_EQ(TextOf(LocalizedString::CreateFromId(-1739587184)), "abc");
    EXPECT_EQ(LocalizedString::CreateFromRaw("abc")->ID(), abc->ID());
    EXPECT_EQ(LocalizedString::Table().Texts().Count(), 1);
    EXPECT_EQ(LocalizedString::CreateFromRaw(""), LocalizedString::Empty());
    EXPECT_EQ(TextOf(LocalizedString::CreateFromId(5)), "");
}

TEST_F(LocalizedStringTest, ShowsTheTranslation) {
    const Text early = LocalizedString::CreateFromRaw("Play");
    Translate("Play", "Jouer");
    EXPECT_EQ(TextOf(LocalizedString::CreateFromRaw("Play")), "Jouer");
    early->SynchronizeString();
    EXPECT_EQ(TextOf(early), "Jouer");

    LocalizedString::Table().Clear();
    early->SynchronizeString();
    EXPECT_EQ(LocalizedString::Table().Find(early->ID()), "Jouer");
}

TEST_F(LocalizedStringTest, RejectsTwoTextsWithTheSameId) {
    LocalizedString::Table().Register(7, "one");
    EXPECT_THROW(LocalizedString::Table().Register(7, "other"), InvalidOperationException);
    EXPECT_EQ(LocalizedString::Table().Register(7, "one"), "one");
}

TEST_F(LocalizedStringTest, MarksRawTextOnRequest) {
    const Text raw = LocalizedString::CreateInvalid("x");
    EXPECT_EQ(TextOf(raw), "x");
    LocalizedString::MarkInvalidStrings = true;
    EXPECT_EQ(TextOf(raw), "!!!x!!!");
    EXPECT_EQ(TextOf(LocalizedString::CreateFromRaw("x")), "x");
}

TEST_F(LocalizedStringTest, FillsItsPlaceholders) {
    const Text text = LocalizedString::CreateFromRaw("{0} of {1:N0}");
    const Text filled = text->Format("a", 1200);
    EXPECT_EQ(TextOf(filled), "a of 1,200");
    EXPECT_FALSE(filled->IsValid());
    EXPECT_EQ(TextOf(text->Format("a")), "param mismatch");
    EXPECT_EQ(TextOf(LocalizedString::CreateFromRaw("{0} {")->Format(1)), "param mismatch");
    EXPECT_EQ(TextOf(LocalizedString::CreateFromId(5)->Format()), "???5 missing. Perhaps build protodata???");
    EXPECT_EQ(TextOf(LocalizedString::Empty()->Format()), "");
    EXPECT_THROW(filled->Format(), InvalidOperationException);
}

TEST_F(LocalizedStringTest, TranslatedFillsPlaceholders) {
    constexpr const char* cText = "{0} of {1:N0}";
    EXPECT_EQ(Translated(cText, "A", 1200), "A of 1,200");
    Translate(cText, "{1:N0}: {0}");
    EXPECT_EQ(Translated(cText, "A", 1200), "1,200: A");
    Translate(cText, "{2}");
    EXPECT_EQ(Translated(cText, "A", 1200), "A of 1,200") << "a translation with an unknown placeholder isn't used";
}

TEST_F(LocalizedStringTest, EvaluatesAnEntryWithValues) {
    LocalizedString::LoadLocFromCSV("\"1\",\"{0} coins\"\n\"2\",\"!!!{0}!!!\"\n\"3\",\"{1}\"");
    const struct {
        int32_t id;
        std::vector<Value> parameters;
        const char* text;
        bool isValid;
    } cases[] = {
        {1, {Value(5)}, "5 coins", true},
        {1, {Value(Math::FixedPointNumber(1.5))}, "1.5 coins", true},
        {1, {Value(QzLocale::French)}, "French coins", true},
        {1, {Value(LocalizedString::CreateInvalid("Gold"))}, "Gold coins", true},
        {1, {Value()}, " coins", true},
        {1, {Value(true)}, "True coins", false},
        {1, {Value("two")}, "two coins", false},
        {2, {Value(1), Value("b")}, "1b", false},
        {3, {Value(1)}, "param mismatch", true},
        {9, {}, "???9 missing. Perhaps build protodata???", true},
    };
    for (const auto& c : cases) {
        const Text result = LocalizedString::Evaluate(c.id, c.parameters);
        EXPECT_EQ(TextOf(result), c.text);
        EXPECT_EQ(result->IsValid(), c.isValid) << c.text;
    }
}

TEST_F(LocalizedStringTest, JoinsTexts) {
    const std::vector<Text> texts{LocalizedString::CreateFromRaw("a"), LocalizedString::CreateInvalid("b")};
    EXPECT_EQ(TextOf(LocalizedString::Join(texts, " ")), "a b");
    EXPECT_FALSE(LocalizedString::Join(texts, " ")->IsValid());
    EXPECT_TRUE(LocalizedString::Join(std::span(texts).first(1), " ")->IsValid());
    EXPECT_THROW(LocalizedString::Join(texts, ", "), ArgumentException);
    EXPECT_THROW(LocalizedString::Join(texts, ""), ArgumentNullException);

    EXPECT_EQ(TextOf("<" + texts[0] + texts[1] + ">"), "<ab>");
    EXPECT_EQ(TextOf(Text() + texts[1]), "b");
    EXPECT_EQ(Text() + Text(), LocalizedString::Empty());
    EXPECT_TRUE(LocalizationHelpers::IsNullOrEmpty({}));
    EXPECT_TRUE(LocalizationHelpers::IsNullOrEmpty(LocalizedString::CreateInvalid("")));
    EXPECT_FALSE(LocalizationHelpers::IsNullOrEmpty(texts[0]));
}

TEST_F(LocalizedStringTest, ReadsTableFiles) {
    LocalizedString::LoadLocFromCSV("\"1\",\"old\"\n\"2\",\"kept\"");
    LocalizedString::LoadLocFromCSV("\r\n\"1\",\"say \"hi\", \\n<br>\"\r\n\"x\",\"no id\"\n\"99999999999\",\"no id\"\n"
                                    "\"3\",\"open\n4,\"5\"\n\"-6\",\"\"\n  \"7\",\"a\",\"b\" end");
    const auto texts = LocalizedString::Table().Texts();
    EXPECT_EQ(texts.Count(), 4);
    EXPECT_EQ(texts.At(1), "say \"hi\", \\n<br>");
    EXPECT_EQ(texts.At(2), "kept");
    EXPECT_EQ(texts.At(-6), "");
    EXPECT_EQ(texts.At(7), "a\",\"b");
}

TEST_F(LocalizedStringTest, PreparesSourceTexts) {
    EXPECT_EQ(LocalizedString::CleanupForProcessing("\n\"'It''s\n    one\r\ntwo\\nthree\n\n    four\nfive'\"\n"),
              "It's one<br>two<br>three<br>four<br>five");
}

TEST_F(LocalizedStringTest, FormatsNumbersForTheLocale) {
    EXPECT_EQ(LocalizedString::FormatNumber(1234567, true), "1,234,567");
    LocalizedString::SetLocaleCultureInfo(FindCulture("fr-FR"));
    EXPECT_EQ(LocalizedString::FormatNumber(1234567, true), "1\u00A0234\u00A0567");
    EXPECT_EQ(LocalizedString::FormatNumber(1234567, false), "1234567");
    LocalizedString::SetLocaleCultureInfo(FindCulture("de-DE"));
    EXPECT_EQ(LocalizedString::FormatNumber(1234567, false), "1.234.567");
}

TEST(QzLocale, ConvertsToPrefixesAndBack) {
    QzLocale locale;
    for (const char* prefix : {"en", "fr", "it", "de", "es"}) {
        EXPECT_TRUE(LocalizationUtils::TryConvertPrefixToLocale(prefix, locale));
        EXPECT_EQ(LocalizationUtils::LocaleToPrefix(locale), prefix);
    }
    EXPECT_EQ(locale, QzLocale::Spanish);
    EXPECT_EQ(LocalizationUtils::LocaleToCultureInfo(locale).name, "es-ES");
    EXPECT_FALSE(LocalizationUtils::TryConvertPrefixToLocale("pt", locale));
    EXPECT_EQ(locale, QzLocale::English);
    EXPECT_EQ(LocalizationUtils::LocaleToPrefix(QzLocale{-1}), "en");
}

TEST(FileIO, CopiesAFolder) {
    const std::filesystem::path root = std::filesystem::path(testing::TempDir()) / "CopiesAFolder";
    std::filesystem::remove_all(root);
    std::filesystem::create_directories(root / "from/inner");
    std::ofstream(root / "from/a.txt") << "a";
    std::ofstream(root / "from/inner/b.txt") << "b";
    FileIO::CopyFolder(root / "from", root / "from/inner/to");
    EXPECT_EQ(ReadTextFile(root / "from/inner/to/a.txt"), "a");
    EXPECT_EQ(ReadTextFile(root / "from/inner/to/inner/b.txt"), "b");
    EXPECT_THROW(FileIO::CopyFolder(root / "from", root / "from/inner/to"), IOException);
    EXPECT_THROW(FileIO::CopyFolder(root / "missing", root / "to"), IOException);
    std::filesystem::remove_all(root);
}

} // namespace
} // namespace Qz::Core
