#include "engine/audio/AudioEvents.h"

namespace Qz::Engine {
namespace {

TEST(AudioEventsTest, EndCallbacksRunLaterAndOnlyOnce) {
    SynchronizationContext main;
    const Ref<AudioEvents> audio = New<AudioEvents>(main);
    std::vector<uint32_t> ended;
    const auto recordEnd = [&](uint32_t playing) { ended.push_back(playing); };
    const uint32_t first = audio->Post("Play_ui_new_number", nullptr, recordEnd);
    const uint32_t second = audio->Post("Play_ui_new_number", nullptr, recordEnd);
    EXPECT_EQ(audio->Post("", nullptr, recordEnd), 0u);
    audio->Stop(first);
    audio->StopAll();
    EXPECT_TRUE(first != 0 && second != 0 && first != second && ended.empty());
    main.Pump();
    EXPECT_THAT(ended, testing::ElementsAre(first, second));
}

TEST(AudioEventsTest, ParametersOfAnObjectOverrideGlobalOnes) {
    SynchronizationContext main;
    const Ref<AudioEvents> audio = New<AudioEvents>(main);
    Ref<SceneObject> tray = New<SceneObject>();
    audio->SetParameter("Volume", 0.5f);
    EXPECT_EQ(audio->GetParameter("Volume", tray.Get()), 0.5f);
    audio->SetParameter("Volume", 1, tray.Get());
    audio->SetSwitch("music", "lobby");
    EXPECT_EQ(audio->GetParameter("Volume", tray.Get()), 1);
    EXPECT_EQ(audio->GetParameter("Volume"), 0.5f);
    EXPECT_EQ(audio->GetSwitch("music", tray.Get()) + audio->GetSwitch("ambience"), "lobby");
}

} // namespace
} // namespace Qz::Engine
