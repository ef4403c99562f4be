#pragma once
// Lets the player hope with a video: as ReelSetAnticipationStrategy does, and for two seconds more.
//
//     "Hope": {"Type": "VideoReelSetAnticipationStrategy", "Strategies": {"VideoManager": "Films"},
//              "Tags": {"VideoPlayerContainer": "Cinema"}, "MetaData": {"SymbolName": "BONUS", "ValidIndices": [2, 3]}}
//     "call Hope ShowVideo"               from then on; the one of its RandomVideosList whose key is Anticipation
//     "wait Hope WaitForVideo"            and the container goes, when its animator has had half a second to "FadeOut"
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
