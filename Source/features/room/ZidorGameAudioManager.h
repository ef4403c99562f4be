#pragma once
// Announces each called ball with a voice, and reports when the announcement is complete.
//
//     const auto voice = New<ZidorGameAudioManager>(audio);
//     voice->Initialize(registry, room->VOAudioCues);      // "ball_call": "Play_vo_london_{0}{1:D2}" says "b07"
//     voice->Cleanup();                                    // when the round is over
//
// ZidorGameAudioManager handles the UI actions "zidor_add_ball_start" and "zidor_add_ball_done", and triggers
// "zidor_add_ball_audio_complete".
#include "features/room/BallTemplateData.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class ZidorGameAudioManager final : public Object {
public:
    using VoiceCues = Dictionary<std::string, std::string>;

    explicit ZidorGameAudioManager(Ref<QzAudioManager> audio) : _audio(std::move(audio)) {}

    void Initialize(const Ref<UIActionRegistry>& actionRegistry, const VoiceCues& cues);
    void Cleanup();

    static size_t BallGroupIndex(const BallTemplateData& ball); // index of the ball's column

private:
    void HandleBallAddStart(const BallTemplateData& ball);
    void HandleBallAddComplete();
    void HandleBallCallAudioComplete(uint32_t playing);
    void PlaySound(const std::string& event);
    void ReportIfAllSoundsEnded();
    void StopSounds();

    const Ref<QzAudioManager> _audio;
    Ref<UIActionRegistry> _actionRegistry; // null between rounds
    VoiceCues _cues;
    std::optional<BallTemplateData> _ball; // the current ball
    std::vector<uint32_t> _playing;        // IDs of the current ball's sounds that are still playing
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
