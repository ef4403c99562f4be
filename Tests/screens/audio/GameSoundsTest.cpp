#include "engine/assets/Assets.h"
#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/text/Format.h"
#include "runtime/time/ManualClock.h"
#include "screens/audio/QzAudioManager.h"

#include <filesystem>
#include <regex>

namespace Brackwen::Client {
namespace {

// Returns the names of the audio events in a file's text. Ignores examples in comments.
std::set<std::string> EventsIn(const std::string& text) {
    static const std::regex cEvent("\"((?:Play|Stop)_[A-Za-z0-9_]+)\"");
    std::set<std::string> names;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        if (line.find("\"Play_") == line.npos && line.find("\"Stop_") == line.npos)
            continue; // skips the slow regular expression for most lines
        const size_t comment = line.find("//");
        const std::string code = line.substr(0, comment);
        for (std::sregex_iterator found(code.begin(), code.end(), cEvent), end; found != end; ++found)
            names.insert((*found)[1]);
    }
    return names;
}

class GameSoundsTest : public testing::Test {
protected:
    GameSoundsTest() {
        for (const char* bank : {"Init", "common", "caller"}) audio->LoadBank(bank);
    }

    ManualClock clock;
    SynchronizationContext main;
    Engine::Assets files{Engine::InProject("Data")};
    Ref<Engine::AudioEvents> events =
        New<Engine::AudioEvents>(main, files, New<Engine::Mixer>(clock, Engine::MixerOutput::None));
    Ref<QzAudioManager> audio = New<QzAudioManager>(events);
};

TEST_F(GameSoundsTest, EachEventThatTheGamePostsHasASound) {
    std::set<std::string> silent;
    for (const char* folder : {"Source", "Data/content", "Data/screens", "Data/animations"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(Engine::InProject(folder)))
            if (file.is_regular_file())
                for (const std::string& name : EventsIn(ReadTextFile(file.path())))
                    // The code appends a number to some of these names.
                    if (!events->HasEvent(name) && !events->HasEvent(name + '1')) silent.insert(name);
    EXPECT_THAT(silent, testing::IsEmpty());
}

TEST_F(GameSoundsTest, LoadBankAsyncReportsSuccessOrFailure) {
    const SynchronizationContext::Scope scope(main);
    audio->UnloadAllBanks();
    std::vector<std::string> results;
    const auto load = [&](const std::string& bank) {
        audio->LoadBankAsync(bank, [&, bank](bool isLoaded) { results.push_back(bank + (isLoaded ? " yes" : " no")); });
    };
    const auto wait = [&](size_t count) {
        while (results.size() < count) main.Pump();
    };
    load("caller"), load("caller.bnk");
    EXPECT_TRUE(results.empty()) << "LoadBankAsync must return before the bank is loaded";
    wait(2);
    load("caller");
    EXPECT_THAT(results, testing::ElementsAre("caller yes", "caller.bnk yes", "caller yes"));
    EXPECT_TRUE(events->HasEvent("Play_vo_caller_b07"));

    results.clear();
    load("missing");
    wait(1);
    load("common");
    audio->UnloadBank("common"); // unloads the bank while it is still loading
    EXPECT_THAT(results, testing::ElementsAre("missing no", "common no"));
    EXPECT_FALSE(events->HasEvent("Play_ui_card"));
}

TEST_F(GameSoundsTest, TheCallerSaysEachBall) {
    for (int32_t ball = 1; ball <= 75; ++ball) {
        const char column = "bingo"[(ball - 1) / 15];
        EXPECT_NE(audio->PostEvent(Format("Play_vo_caller_{0}{1:D2}", std::string(1, column), ball)), 0u) << ball;
    }
    events->Update(0);
    clock.Advance(TimeSpan::FromSeconds(1.8));
    events->Update(1.8);
    int32_t ended = 0;
    audio->PostEvent("Play_vo_caller_o75", nullptr, [&](uint32_t) { ++ended; });
    clock.Advance(TimeSpan::FromSeconds(1.8));
    events->Update(1.8);
    main.Pump();
    EXPECT_EQ(ended, 1); // a longer announcement would delay the next ball
}

} // namespace
} // namespace Brackwen::Client
