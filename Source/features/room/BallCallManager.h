#pragma once
// Queues the called balls and announces them one at a time. The next ball starts when the animation and the sound of
// the previous ball are complete. If balls have piled up after a pause or a lost connection, ConnectivityConfiguration
// determines what each ball waits for.
//
//     manager->Initialize(config, registry);
//     registry->TriggerAction("new_zidor_ball", ball);      // triggers "zidor_add_ball_start" when its turn comes
//     manager->Update();                                    // every frame; moves on if a ball takes too long
//
// BallTemplateManager responds with "zidor_add_ball_animation_complete", and ZidorGameAudioManager with
// "zidor_add_ball_audio_complete". Then BallCallManager triggers "zidor_add_ball_done".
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

    // Returns how to help the player daub the balls that were called while the connection was lost.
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
    std::deque<BallTemplateData> _waiting; // oldest first
    std::optional<BallTemplateData> _current;
    TimeSpan _shownSince;
    bool _isAnnouncing = false; // true while "zidor_add_ball_start" is being triggered
    bool _audioComplete = false, _animationComplete = false;
    bool _isCatchingUp = false, _wasReconnected = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
