#pragma once
// Builds up anticipation with a video: like ReelSetAnticipationStrategy, but two seconds longer.
//
//     "Hope": {"Type": "VideoReelSetAnticipationStrategy", "Strategies": {"VideoManager": "Films"},
//              "Tags": {"VideoPlayerContainer": "Cinema"}, "MetaData": {"SymbolName": "BONUS", "ValidIndices": [2, 3]}}
//     "call Hope ShowVideo"               turns the video on: a random "Anticipation" one in the RandomVideosList of Films
//     "wait Hope WaitForVideo"            then the container gets half a second to "FadeOut", and is hidden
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
    RoutineId _beginning;
    bool _hasVideo = false;
};

} // namespace ZodaDerira2::Strategies
