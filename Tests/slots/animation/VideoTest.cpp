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
        InitializeArt(*screen);
        for (const char* event : {"OutroEffect", "VideoDonePlaying"})
            machine.Api.RegisterEvent(event, [this, event](const Value&) { events += event[0]; });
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
    std::string events;
};

TEST_F(VideoTest, SendsEventsBeforeAndAtItsEnd) {
    machine.Call("Films PlayLastPreparedVideo");
    EXPECT_EQ(events, "") << "nothing may be played before a video has been prepared";
    machine.Game().Values.Set("VideoIndex", 1);
    machine.Call("Films PrepareVideoByStoredIndex");
    machine.Play(0.1);
    EXPECT_TRUE(screen->IsActive());
    machine.Call("Films PlayLastPreparedVideo", 0);
    machine.Play(1);
    EXPECT_EQ(events, "");
    machine.Play(0.2);
    EXPECT_EQ(events, "O");
    machine.Play(0.4);
    EXPECT_EQ(events, "OV");
    EXPECT_FALSE(machine.Get<Strategies::VideoManagerStrategy>("Films").IsPlaying());

    machine.Call("Films PrepareVideoAtPath intro");
    machine.Call("Films PlayLastPreparedVideo", 0);
    machine.Api.DispatchEvent("Skip");
    machine.Play(0.02);
    EXPECT_EQ(events, "OVV");
}

// The video starts when the reel would normally stop, and the reel keeps spinning for two more seconds.
TEST_F(VideoTest, AnticipationVideosKeepTheReelTurning) {
    machine.Call("Hope ShowVideo");
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[4, 0, 0], [0, 4, 0], [0, 0, 4]]})";
    machine.Send("OnSpin");
    std::string seen;
    double videoStart = 0, reelStop = 0;
    for (double now = 0; now < 7 && reelStop == 0; now += 0.05) {
        machine.Play(0.05);
        seen += machine.TakeEvents();
        if (videoStart == 0 && screen->IsActive()) videoStart = now;
        if (seen.find("stopping2") != std::string::npos) reelStop = now;
    }
    ASSERT_GT(videoStart, 0);
    EXPECT_NEAR(reelStop - videoStart, 2, 0.3);
    EXPECT_NEAR(machine.Call("Hope WaitForVideo"), 0.5, 0.05);
    EXPECT_FALSE(screen->IsActive());
}

} // namespace
} // namespace ZodaDerira2::Testing
