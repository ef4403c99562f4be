// Tests of the game on devices whose language isn't English.
#include "client/fixtures/GameFixture.h"
#include "game/quests/QuestManager.h"
#include "runtime/io/Files.h"

#include <cstdlib>
#include <filesystem>

namespace Brackwen::Client {
namespace {

struct LanguageTest : GameFixture {
    LanguageTest() { ::setenv("LC_ALL", "de_DE.UTF-8", 1); }
    ~LanguageTest() override {
        ::setenv("LC_ALL", "C", 1);
        LocalizedString::Table().Clear(); // otherwise, the translations would stay for the next tests
    }
};

TEST(TextTableTest, ContainsTextsOfCodeScreensAndContent) {
    const std::string table = ReadTextFile("installed/Localization/loc_en.txt");
    for (const char* text :
         {"London", "Play", "Retry", "Coming Soon!", "You are now the leader of {0}!", "Good luck!", "Weekly"})
        EXPECT_THAT(table, testing::HasSubstr(Format("\"{0}\",\"{1}\"\n", LocalizedString::ComputeHash(text), text)));
}

TEST_F(LanguageTest, MissingTranslationsFallBackToEnglish) {
    installed = folder.path + "/installed";
    std::filesystem::copy("installed", installed, std::filesystem::copy_options::recursive);
    std::string table;
    for (const auto& [text, translation] : {std::pair("Play", "Spielen"), {"London", "Londres"}})
        table += Format("\"{0}\",\"{1}\"\n", LocalizedString::ComputeHash(text), translation);
    Engine::WriteFileWhole(installed + "/Localization/loc_de.txt", table);

    Start().Play(3);
    const std::string sign = std::string(cCity) + "/First/Sign/";
    EXPECT_EQ(Text(sign + "Play/Text"), "Spielen") << "text in templates must be translated";
    EXPECT_EQ(Text(sign + "Name"), "Londres") << "text in the content must be translated";
    const auto tourist = Sim()->ProtoResolver()->GetByID<ProtoQuest>(ProtoIDGen::FromPath("quests_daub.tourist"));
    EXPECT_EQ(Sim()->QuestManager()->GetQuestData(tourist)->Quest->FriendlyDescription(), "Daub 30 spaces in Londres");
    EXPECT_EQ(Text("UI/FTUELayer/Tutorial/Top/Speech/Text"),
              "Hello, I'm Ada! Tap London, and we'll play a round of bingo.");
}

} // namespace
} // namespace Brackwen::Client
