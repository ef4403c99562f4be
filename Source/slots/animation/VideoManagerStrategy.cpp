#include "slots/animation/VideoManagerStrategy.h"

#include "runtime/text/Strings.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(VideoManagerStrategy, AViewStrategy,
            (VideoPathList, RandomVideosList, StopEventsList, GameName, VideoFolderBase, VideoPlayerObject, OutroDelta,
             OutroEffectEvent),
            (DownloadVideos, PrepareVideoAtPath, PlayLastPreparedVideo, PrepareVideoByStoredIndex,
             PlayRandomVideoWithKey, StopCurrentVideoPlayback, SetOutroDelta))

static constexpr const char* cChannel = "[VideoManagerStrategy]";

void VideoManagerStrategy::FinalizeStrategy() {
    for (const std::string& event : StopEventsList) On(event, &VideoManagerStrategy::StopCurrentVideoPlayback);
    if (!VideoPlayerObject) return;
    _videoPlayer = VideoPlayerObject->Get<Animator>();
    if (_videoPlayer) return;
    QzLogger::LogWarning(cChannel, "FinalizeStrategy video player null. Adding new one here. Test audio.");
    _videoPlayer = &VideoPlayerObject->Add<Animator>();
}

Routine VideoManagerStrategy::DownloadVideos() {
    _mayLoad = true;
    co_await NextFrame();
}

Routine VideoManagerStrategy::PrepareVideoAtPath(Words words) {
    Ref<Clip> video;
    if (!words.empty() && _mayLoad) {
        QzLogger::LogNormal(cChannel, "{0}", words[0]);
        co_await Game().GetAsset(VideoFolderBase + GameName, words[0], video);
        if (video)
            QzLogger::LogNormal(cChannel, "HAVE CLIP, SETTING TO PLAYER ==> [[ {0} ]]",
                                words[0].substr(words[0].rfind('/') + 1));
        else
            QzLogger::LogError(cChannel, "VIDEO FILE DOES NOT EXIST ===>{0}", words[0]);
    }
    if (video && _videoPlayer) {
        _video = video;
        StartVideo();
    }
    co_await NextFrame();
}

void VideoManagerStrategy::StartVideo() {
    const auto states = New<AnimatorController>();
    states->States = {{.name = "Video", .clip = _video}};
    VideoPlayerObject->SetActive(true);
    _videoPlayer->SetEnabled(true);
    _videoPlayer->SetController(states);
    _startTime = GetWorld().GameTime.Elapsed();
}

bool VideoManagerStrategy::IsPlaying() const {
    return _video && _videoPlayer && _videoPlayer->IsActive() &&
           GetWorld().GameTime.Elapsed() - _startTime < TimeSpan::FromSeconds(_video->Length);
}

void VideoManagerStrategy::PrepareVideoByStoredIndex() {
    const auto index = Values().Get<int32_t>("VideoIndex");
    if (index < 0 || index >= std::ssize(VideoPathList)) return;
    const std::string& path = VideoPathList[static_cast<size_t>(index)];
    if (!path.empty()) StartRoutine(PrepareVideoAtPath({path}));
}

void VideoManagerStrategy::PlayRandomVideoWithKey(const Words& words) {
    for (const std::string& entry : RandomVideosList) {
        const size_t colon = entry.find(':');
        if (words.empty() || colon == std::string::npos || entry.substr(0, colon) != words[0]) continue;
        const auto paths = Split(std::string_view(entry).substr(colon + 1), ',');
        const auto chosen = static_cast<size_t>(Game().Random.Range(0, static_cast<int32_t>(paths.size()) - 1));
        StartRoutine(PrepareVideoAtPath({std::string(paths[chosen])}));
        return;
    }
}

Routine VideoManagerStrategy::PlayLastPreparedVideo() {
    if (!_video || !_videoPlayer) {
        QzLogger::LogError(cChannel, "PlayLastPreparedVideo in {0} is not prepared", GameName);
        co_return;
    }
    _isSkipped = false;
    StartVideo();
    bool isEnding = false;
    for (float remaining = _video->Length; remaining >= 0 && !_isSkipped; remaining -= GetWorld().FrameSeconds()) {
        if (remaining <= OutroDelta && !std::exchange(isEnding, true)) DispatchEvent(OutroEffectEvent);
        co_await NextFrame();
    }
    DispatchEvent("VideoDonePlaying");
    if (_videoPlayer) _videoPlayer->SetEnabled(false);
    _video = nullptr;
}

void VideoManagerStrategy::SetOutroDelta(const Words& words) {
    const auto seconds = TryParse<float>(Word(words, 0));
    if (!seconds) QzLogger::LogError(cChannel, "SetOutroDelta - invalid parameter (must be float)");
    OutroDelta = seconds.value_or(1);
}

} // namespace ZodaDerira2::Strategies
