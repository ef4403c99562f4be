#pragma once
// Plays the videos of a machine. A video is a clip whose keys change a picture; an Animator shows it.
//
//     "Films": {"Type": "VideoManagerStrategy", "Tags": {"VideoPlayerObject": "Screen"},
//               "MetaData": {"GameName": "fruit", "RandomVideosList": ["Anticipation:rush,storm"],
//                            "OutroDelta": 0.5, "StopEventsList": ["SkipFilm"]}}
//     "wait Films DownloadVideos", "wait Films PrepareVideoAtPath intro", "wait Films PlayLastPreparedVideo"
//     "call Films PlayRandomVideoWithKey Anticipation"
//     "call Films PrepareVideoByStoredIndex"                 the one in VideoPathList at the index "VideoIndex"
//
// It sends OutroEffect shortly before a video ends, and VideoDonePlaying at the end. A video starts as soon as it is
// prepared, and starts again when it is played.
#include "engine/animation/Animator.h"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class VideoManagerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<VideoManagerStrategy>& type);
    void FinalizeStrategy() override;

    void PlayRandomVideoWithKey(const Words& words);
    void StopCurrentVideoPlayback() { _isSkipped = true; }
    bool IsPlaying() const; // for the length of the video, even if it loops

private:
    Routine DownloadVideos();
    Routine PrepareVideoAtPath(Words words);
    Routine PlayLastPreparedVideo();
    void PrepareVideoByStoredIndex();
    void SetOutroDelta(const Words& words);
    void Begin();

    Words VideoPathList, RandomVideosList, StopEventsList;
    std::string GameName, VideoFolderBase = "_tolvanex/_uncompress/_games/"; // this + GameName is the bundle's name
    Handle<SceneObject> VideoPlayerObject;
    float OutroDelta = 1; // seconds before the end
    std::string OutroEffectEvent = "OutroEffect";

    Handle<Animator> _player;
    Ref<Clip> _video; // the prepared one
    TimeSpan _begun;
    bool _mayLoad = false, _isSkipped = false;
};

} // namespace ZodaDerira2::Strategies
