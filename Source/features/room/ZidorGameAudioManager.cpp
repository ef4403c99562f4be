#include "features/room/ZidorGameAudioManager.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

static constexpr const char* cBallSound = "Play_ui_new_number";
static constexpr const char* cColumnLetters[] = {"b", "i", "n", "g", "o"};
static constexpr int32_t cBallsPerColumn = 15;

void ZidorGameAudioManager::Initialize(const Ref<UIActionRegistry>& actionRegistry, const VoiceCues& cues) {
    Cleanup();
    _actionRegistry = actionRegistry;
    _cues = cues;
    if (!_actionRegistry) return;
    _actions.On(_actionRegistry, this,
                {{"zidor_add_ball_start", &ZidorGameAudioManager::HandleBallAddStart},
                 {"zidor_add_ball_done", &ZidorGameAudioManager::HandleBallAddComplete}});
}

void ZidorGameAudioManager::Cleanup() {
    _playing.clear(); // the sounds of the last ball continue to play
    const auto registry = std::exchange(_actionRegistry, nullptr);
    if (!registry) return;
    _actions.UnsubscribeAll();
}

size_t ZidorGameAudioManager::BallGroupIndex(const BallTemplateData& ball) {
    return static_cast<size_t>(std::clamp((ball.NumberValue - 1) / cBallsPerColumn, 0, 4));
}

void ZidorGameAudioManager::HandleBallAddStart(const BallTemplateData& ball) {
    StopSounds();
    _ball = ball;
    if (const std::string* cue = _cues.Find("ball_call"))
        PlaySound(FormatOrRaw(*cue, cColumnLetters[BallGroupIndex(ball)], ball.NumberValue));
    PlaySound(cBallSound);
    ReportIfAllSoundsEnded();
}

void ZidorGameAudioManager::HandleBallAddComplete() { StopSounds(); }

// PostEvent() returns 0 if the sound can't be played. The end of such a sound is never reported, so nothing waits for
// it.
void ZidorGameAudioManager::PlaySound(const std::string& event) {
    const uint32_t playing = _audio->PostEvent(event, nullptr, [self = WeakTo(this)](uint32_t ended) {
        if (const auto manager = self.Lock()) manager->HandleBallCallAudioComplete(ended);
    });
    if (playing) _playing.push_back(playing);
}

void ZidorGameAudioManager::HandleBallCallAudioComplete(uint32_t playing) {
    if (std::erase(_playing, playing) != 0) ReportIfAllSoundsEnded();
}

void ZidorGameAudioManager::ReportIfAllSoundsEnded() {
    if (_playing.empty() && _actionRegistry) _actionRegistry->TriggerAction("zidor_add_ball_audio_complete", *_ball);
}

void ZidorGameAudioManager::StopSounds() {
    for (const uint32_t playing : std::exchange(_playing, {})) _audio->StopPlayingID(playing);
}

} // namespace Brackwen::Client
