#include "slots/animation/VideoReelSetAnticipationStrategy.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

struct VideoTest : testing::Test {
    VideoTest() {
        for (const auto& [name, seconds] : {std::pair("intro", 1.5f), {"rush", 0.5f}}) {
            const auto clip = New<Clip>();
            clip->Length = seconds;
            clip->IsLooping = true;
            machine.Host->Clips.Add("films/fruit/" + std::string(name), clip);
        }
        screen->SetActive(false);
        screen->Add<TagComponent>().Tag = "Screen";
        screen->SetParent(&machine.Api.Owner());
        BeginArt(*screen);
        for (const char* event : {"OutroEffect", "VideoDonePlaying"})
            machine.Api.RegisterEvent(event, [this, event](const Value&) { heard += event[0]; });
        machine.Play(0.3);
        machine.Call("Films DownloadVideos");
    }

    ReelMachine machine{R"({"Strategies": {
        "Films": {"Type": "VideoManagerStrategy", "Tags": {"VideoPlayerObject": "Screen"},
                  "MetaData": {"VideoFolderBase": "films/", "GameName": "fruit", "VideoPathList": ["rush", "intro"],
                               "RandomVideosList": ["Anticipation:rush"], "StopEventsList": ["Skip"], "OutroDelta": 0.4}},
        "Hope": {"Type": "VideoReelSetAnticipationStrategy", "Strategies": {"VideoManager": "Films"},
                 "Tags": {"VideoPlayerContainer": "Screen"},
                 "MetaData": {"SymbolName": "E", "ValidIndices": 1, "AnticipationDelay": 1}},
        "Reels": {"Strategies": {"ReelSetAnticipationStrategies": "Hope"}}}})"};
    Ref<SceneObject> screen = New<SceneObject>();
    std::string heard;
};

TEST_F(VideoTest, TellsOfItsEnd) {
    machine.Call("Films PlayLastPreparedVideo");
    EXPECT_EQ(heard, "") << "none is prepared";
    machine.Game().Values.Set("VideoIndex", 1);
    machine.Call("Films PrepareVideoByStoredIndex");
    machine.Play(0.1);
    EXPECT_TRUE(screen->IsActive());
    machine.Call("Films PlayLastPreparedVideo", 0);
    machine.Play(1);
    EXPECT_EQ(heard, "");
    machine.Play(0.2);
    EXPECT_EQ(heard, "O");
    machine.Play(0.4);
    EXPECT_EQ(heard, "OV");
    EXPECT_FALSE(machine.Get<Strategies::VideoManagerStrategy>("Films").IsPlaying());

    machine.Call("Films PrepareVideoAtPath intro");
    machine.Call("Films PlayLastPreparedVideo", 0);
    machine.Api.DispatchEvent("Skip");
    machine.Play(0.02);
    EXPECT_EQ(heard, "OVV");
}

// The video begins when the reel would usually stop, and the reel turns for two more seconds.
TEST_F(VideoTest, LetsThePlayerHope) {
    machine.Call("Hope ShowVideo");
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[4, 0, 0], [0, 4, 0], [0, 0, 4]]})";
    machine.Send("OnSpin");
    std::string seen;
    double begun = 0, stopping = 0;
    for (double now = 0; now < 7 && stopping == 0; now += 0.05) {
        machine.Play(0.05);
        seen += machine.TakeEvents();
        if (begun == 0 && screen->IsActive()) begun = now;
        if (seen.find("stopping2") != std::string::npos) stopping = now;
    }
    ASSERT_GT(begun, 0);
    EXPECT_NEAR(stopping - begun, 2, 0.3);
    EXPECT_NEAR(machine.Call("Hope WaitForVideo"), 0.5, 0.05);
    EXPECT_FALSE(screen->IsActive());
}

} // namespace
} // namespace ZodaDerira2::Testing
