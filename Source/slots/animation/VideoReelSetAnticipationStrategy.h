#pragma once
// Extends ReelSetAnticipationStrategy with a video. The anticipation lasts two seconds longer.
//
//     "Hope": {"Type": "VideoReelSetAnticipationStrategy", "Strategies": {"VideoManager": "Films"},
//              "Tags": {"VideoPlayerContainer": "Cinema"}, "MetaData": {"SymbolName": "BONUS", "ValidIndices": [2, 3]}}
//     "call Hope ShowVideo"               from now on, each anticipation plays a random "Anticipation" video of Films
//     "wait Hope WaitForVideo"            then triggers "FadeOut" and hides the container after half a second
#include "slots/animation/VideoManagerStrategy.h"
#include "slots/reels/ReelSetAnticipationStrategy.h"

namespace ZodaDerira2::Strategies {

class VideoReelSetAnticipationStrategy final : public ReelSetAnticipationStrategy {
public:
    static void Describe(DescriptionOf<VideoReelSetAnticipationStrategy>& type);
    float GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet, int32_t stopSpinReelOrderIndex) override;
    void StopAnticipationEffect() override;

protected:
    Routine Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet, int32_t place) override;

private:
    void ShowVideo() { _hasVideo = true; }
    Routine WaitForVideo();
    Routine BeginVideo();

    Handle<VideoManagerStrategy> VideoManager;
    Handle<SceneObject> VideoPlayerContainer;
    RoutineId _startingVideo;
    bool _hasVideo = false;
};

} // namespace ZodaDerira2::Strategies
