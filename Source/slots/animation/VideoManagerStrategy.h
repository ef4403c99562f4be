#pragma once
// Plays the videos of a slot machine. A video is an animation clip whose keys change an image. An Animator plays it.
//
//     "Films": {"Type": "VideoManagerStrategy", "Tags": {"VideoPlayerObject": "Screen"},
//               "MetaData": {"GameName": "fruit", "RandomVideosList": ["Anticipation:rush,storm"],
//                            "OutroDelta": 0.5, "StopEventsList": ["SkipFilm"]}}
//     "wait Films DownloadVideos", "wait Films PrepareVideoAtPath intro", "wait Films PlayLastPreparedVideo"
//     "call Films PlayRandomVideoWithKey Anticipation"
//     "call Films PrepareVideoByStoredIndex"                 the video in VideoPathList at the index "VideoIndex"
//
// A video starts as soon as it is prepared. PlayLastPreparedVideo restarts it, sends OutroEffect shortly before the
// end, and sends VideoDonePlaying at the end.
#include "engine/animation/Animator.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class VideoManagerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<VideoManagerStrategy>& type);
    void FinalizeStrategy() override;

    void PlayRandomVideoWithKey(const Words& words);
    void StopCurrentVideoPlayback() { _isSkipped = true; }
    bool IsPlaying() const; // true for the length of the video, even if the clip loops

private:
    Routine DownloadVideos();
    Routine PrepareVideoAtPath(Words words);
    Routine PlayLastPreparedVideo();
    void PrepareVideoByStoredIndex();
    void SetOutroDelta(const Words& words);
    void StartVideo();

    Words VideoPathList, RandomVideosList, StopEventsList;
    std::string GameName, VideoFolderBase = "_tolvanex/_uncompress/_games/"; // the bundle is VideoFolderBase + GameName
    Handle<SceneObject> VideoPlayerObject;
    float OutroDelta = 1; // seconds from OutroEffect to the end of the video
    std::string OutroEffectEvent = "OutroEffect";

    Handle<Animator> _videoPlayer;
    Ref<Clip> _video; // the most recently prepared video
    TimeSpan _startTime;
    bool _mayLoad = false, _isSkipped = false;
};

} // namespace ZodaDerira2::Strategies
