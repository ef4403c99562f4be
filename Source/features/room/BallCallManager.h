#pragma once
// Shows the called balls one at a time: the next comes when the previous one has rolled into its place and the voice
// has called it. When balls pile up, after a pause or a lost connection, they come as fast as the content says.
//
//     manager->Initialize(config, registry);
//     registry->TriggerAction("new_zidor_ball", ball);      // answered by "zidor_add_ball_start" when its turn comes
//     manager->Update();                                    // once a frame: a stuck ball doesn't hold up the others
//
// The tray answers with "zidor_add_ball_animation_complete", the voice with "zidor_add_ball_audio_complete"; then
// follows "zidor_add_ball_done".
#include "features/room/BallTemplateData.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "runtime/time/Clock.h"
#include "screens/ui/actions/ActionSubscriber.h"

#include <deque>

namespace Brackwen::Client {

class BallCallManager final : public Object {
public:
    using CallStrategy = ZidorGameConnectionCallCatchupStrategy;
    using DaubStrategy = ZidorGameConnectionDaubCatchupStrategy;
    static constexpr TimeSpan cBallCallTimeout = TimeSpan::FromMilliseconds(2500);

    explicit BallCallManager(Ref<IClock> clock) : _clock(std::move(clock)) {}

    void Initialize(const Ref<ConnectivityConfiguration>& config, const Ref<UIActionRegistry>& registry);
    void Cleanup();
    void Update();

    // Returns how the player is helped with the balls that were missed while there was no connection.
    DaubStrategy CatchupDaubStrategy() const;

private:
    void HandleNewBall(const BallTemplateData& ball);
    void HandleBallAddAudioComplete();
    void HandleBallAddAnimationComplete();
    void HandleOnZidorReconnectionSuccess() { _wasReconnected = true; }

    void TryNextBallAdd();
    void CheckCallStrategyState();
    bool IsCurrentBallDone() const;
    void CurrentBallDone();

    const Ref<IClock> _clock;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<ConnectivityConfiguration> _config;
    std::deque<BallTemplateData> _waiting; // the oldest first
    std::optional<BallTemplateData> _current;
    TimeSpan _shownSince;
    bool _isAnnouncing = false; // true while the tray and the voice are told of the current ball
    bool _audioComplete = false, _animationComplete = false;
    bool _isCatchingUp = false, _wasReconnected = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
