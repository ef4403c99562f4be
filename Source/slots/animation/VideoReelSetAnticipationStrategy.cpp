#include "slots/animation/VideoReelSetAnticipationStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(VideoReelSetAnticipationStrategy, ReelSetAnticipationStrategy, (VideoManager, VideoPlayerContainer),
            (ShowVideo, WaitForVideo))

float VideoReelSetAnticipationStrategy::GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet,
                                                             int32_t stopSpinReelOrderIndex) {
    static constexpr float cVideoSeconds = 2;
    const float delay = ReelSetAnticipationStrategy::GetNextStopDelayTime(baseDelay, reelSet, stopSpinReelOrderIndex);
    return delay > baseDelay ? delay + cVideoSeconds : delay;
}

Routine VideoReelSetAnticipationStrategy::Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet,
                                                     int32_t place) {
    if (_hasVideo) _startingVideo = StartRoutine(BeginVideo());
    return ReelSetAnticipationStrategy::Anticipate(std::move(reel), std::move(reelSet), place);
}

Routine VideoReelSetAnticipationStrategy::BeginVideo() {
    co_await TimeSpan::FromSeconds(AnticipationDelay);
    if (VideoManager) VideoManager->PlayRandomVideoWithKey({"Anticipation"});
    if (VideoPlayerContainer) VideoPlayerContainer->SetActive(true);
}

void VideoReelSetAnticipationStrategy::StopAnticipationEffect() {
    ReelSetAnticipationStrategy::StopAnticipationEffect();
    StopRoutine(_startingVideo);
    if (VideoPlayerContainer) VideoPlayerContainer->SetActive(false);
    if (VideoManager) VideoManager->StopCurrentVideoPlayback();
}

Routine VideoReelSetAnticipationStrategy::WaitForVideo() {
    while (VideoManager && VideoManager->IsPlaying()) co_await NextFrame();
    if (!VideoPlayerContainer) co_return;
    if (auto* animator = VideoPlayerContainer->Get<Animator>()) animator->SetTrigger("FadeOut");
    co_await TimeSpan::FromSeconds(0.5);
    if (VideoPlayerContainer) VideoPlayerContainer->SetActive(false);
}

} // namespace ZodaDerira2::Strategies
