// Runs the program that compiles the game's content (Programs/content), as authors do.
#include "content/Names.h"
#include "core/localization/LocalizedString.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <filesystem>

namespace Brackwen::Client {
namespace {

namespace fs = std::filesystem;

struct ContentProgramTest : testing::Test {
    ContentProgramTest() { fs::remove_all(folder); }

    void Write(const std::string& name, std::string_view source) const {
        Engine::WriteFileWhole(folder + "/sources/" + name, source);
    }
    std::string Compile() const { // returns the program's output
        const std::string call = "./content " + folder + "/sources " + folder + "/installed 2>&1";
        const std::unique_ptr<FILE, int (*)(FILE*)> output(::popen(call.c_str(), "r"), ::pclose);
        std::string messages;
        for (int letter; (letter = std::fgetc(output.get())) != EOF;) messages += static_cast<char>(letter);
        return messages;
    }
    bool IsInstalled(const std::string& file) const { return FileExists(folder + "/installed/" + file); }

    const std::string folder = testing::TempDir() + "content_program";
};

TEST_F(ContentProgramTest, OnlyIdenticalContentHasTheSameVersion) {
    const auto compile = [&](std::string_view text) {
        Write("texts.json", text);
        EXPECT_EQ(Compile(), "");
        return ReadTextFile(folder + "/installed/protoData_app.bytes.version");
    };
    const std::string first = compile(R"({"strings": {"hello": "^Hello!^"}})");
    EXPECT_EQ(compile(R"({"strings": {"hello": "^Hello!^"}})"), first);
    EXPECT_NE(compile(R"({"strings": {"hello": "^Hi!^"}})"), first);
    EXPECT_THAT(ReadTextFile(folder + "/installed/Localization/loc_en.txt"), testing::HasSubstr("\"Hi!\""));
}

TEST_F(ContentProgramTest, ReportsAllErrorsAndInstallsNothing) {
    Write("broken.json", "{\"strings\": ");
    Write("emptied.json", "");
    Write("names.json", R"({"romms": {}, "colors": {"red": {"_import_": "colors.blue"}}, "power_ups": {"a": {}}})");
    const std::string messages = Compile();
    EXPECT_THAT(messages, testing::HasSubstr("broken.json"));
    EXPECT_THAT(messages, testing::HasSubstr("line 1"));
    EXPECT_GT(messages.find("broken.json"), messages.rfind("power_ups.a: "))
        << "the original error must come after the messages that it causes";
    EXPECT_THAT(messages, testing::HasSubstr("emptied.json"));
    EXPECT_THAT(messages, testing::HasSubstr("romms"));
    EXPECT_THAT(messages, testing::HasSubstr("colors.blue"));
    EXPECT_THAT(messages, testing::HasSubstr("nothing was written"));
    EXPECT_FALSE(IsInstalled("protoData_app.bytes"));
}

TEST_F(ContentProgramTest, ReportsMissingPicturesAndWrongTranslations) {
    const std::string source = R"({"strings": {"left": "^{0} left of {1}^", "all": "^Chips^"}, "event_hud_data": {
        "fair": {"special_bet_bar_modifier_prefab": "UI/PreZidor/FairBonus", "boost_timer_icon": "chips"}}})";
    const auto compile = [this](std::string_view source, std::string_view translation) {
        Write("texts.json", source);
        Write("loc_de.txt", translation);
        return Compile();
    };
    const std::string start = Format("\"{0}\",\"", LocalizedString::ComputeHash("{0} left of {1}"));
    EXPECT_EQ(compile(source, start + "von {1} noch {0:N0}\"\n"), "");
    // Missing images and templates must be reported, even if the game has a text that matches their name.
    for (const auto& [asset, slip] : {std::pair("FairBonus", "Bonus"), {"chips", "Chips"}})
        EXPECT_THAT(compile(Replace(source, asset, slip), ""), testing::HasSubstr("texts.json:2: ")) << slip;
    for (const std::string& wrong : {start + "von {1} noch {2}\"", start + "noch {0}\"", start + "{0} von {1}",
                                     start + "{0} von {1\"", std::string("\"1\",\"Alt\"")})
        EXPECT_THAT(compile(source, "\n" + wrong), testing::HasSubstr("loc_de.txt:2: ")) << wrong;
    const std::string messages =
        compile(source, Format("\"{0}\",\"\"\n\"{1}\",\"Gewinn: <gewinn>\"", LocalizedString::ComputeHash("Chips"),
                               LocalizedString::ComputeHash("Total Win: <total>")));
    EXPECT_THAT(messages, testing::AllOf(testing::HasSubstr("loc_de.txt:1: "), testing::HasSubstr("loc_de.txt:2: ")));
    Write("loc_en.txt", start + "{0} of {1}\"\n");  // invalid, because it would replace all English texts
    Write("loc_fr.csv", start + "{0} sur {1}\"\n"); // invalid, because the game would never read it
    EXPECT_THAT(compile(source, ""),
                testing::AllOf(testing::HasSubstr("loc_en.txt: "), testing::HasSubstr("loc_fr.csv: ")));
}

TEST_F(ContentProgramTest, RemovesTranslationsThatTheSourcesNoLongerHave) {
    Write("texts.json", R"({"strings": {"all": "^Chips^"}})");
    Engine::WriteFileWhole(folder + "/installed/Localization/loc_de.txt", "");
    EXPECT_EQ(Compile(), "");
    EXPECT_FALSE(IsInstalled("Localization/loc_de.txt"));
    EXPECT_TRUE(IsInstalled("Localization/loc_en.txt"));
}

TEST_F(ContentProgramTest, AcceptsTextsThatOnlyLookLikePicturePaths) {
    Write("texts.json", R"({
        // "old": "store/no_longer_there"
        "shop_items": {"chips": {
            "images": {"icon": "'store/chips_' + 'small'"}, "loot": {"roll_strategy": "SelectAll"}}},
        "loading_tip_config": {"meta_tips": {
            "roll_strategy": "SelectAll", "table_entries": [{"message": "Day/Night"}]}},
        "event_loot_tables": {"harvest": {"loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "PlayerExperience", "min_amount": "AmountOfDaubs/8"}]}}}})");
    EXPECT_EQ(Compile(), "");
}

} // namespace
} // namespace Brackwen::Client
