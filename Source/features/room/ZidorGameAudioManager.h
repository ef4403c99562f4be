#pragma once
// Calls the balls: a voice says each of them, and when it has finished, the next ball may follow.
//
//     const auto caller = New<ZidorGameAudioManager>(audio);
//     caller->Initialize(registry, room->VOAudioCues);     // "ball_call": "Play_vo_london_{0}{1:D2}" says "b07"
//     caller->Cleanup();                                   // when the round is over
//
// It listens to "zidor_add_ball_start" and "zidor_add_ball_done", and answers with "zidor_add_ball_audio_complete".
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

    static size_t BallGroupIndex(const BallTemplateData& ball); // the ball's column

private:
    void HandleBallAddStart(const BallTemplateData& ball);
    void HandleBallAddComplete();
    void HandleBallCallAudioComplete(uint32_t playing);
    void Say(const std::string& event);
    void ReportIfAllIsSaid();
    void Silence();

    const Ref<QzAudioManager> _audio;
    Ref<UIActionRegistry> _actionRegistry; // null between rounds
    VoiceCues _cues;
    std::optional<BallTemplateData> _ball; // the current ball
    std::vector<uint32_t> _playing;        // sounds of that ball
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
