#include "features/room/BallCallManager.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

static constexpr const char* cLogChannel = "BallCallManager";

void BallCallManager::Initialize(const Ref<ConnectivityConfiguration>& config, const Ref<UIActionRegistry>& registry) {
    Cleanup();
    _config = config;
    _actionRegistry = registry;
    _actions.On(registry, this,
                {{"new_zidor_ball", &BallCallManager::HandleNewBall},
                 {"zidor_add_ball_audio_complete", &BallCallManager::HandleBallAddAudioComplete},
                 {"zidor_add_ball_animation_complete", &BallCallManager::HandleBallAddAnimationComplete},
                 {"zidor_reconnection_success", &BallCallManager::HandleOnZidorReconnectionSuccess}});
}

void BallCallManager::Cleanup() {
    _actions.UnsubscribeAll();
    _actionRegistry = nullptr;
    _waiting.clear();
    _current.reset();
    _audioComplete = _animationComplete = _isCatchingUp = _wasReconnected = false;
}

BallCallManager::DaubStrategy BallCallManager::CatchupDaubStrategy() const {
    return _isCatchingUp && _wasReconnected && _config ? _config->DaubCatchupStrategy : DaubStrategy::None;
}

void BallCallManager::HandleNewBall(const BallTemplateData& ball) {
    _waiting.push_back(ball);
    if (_waiting.size() > 1) _isCatchingUp = true;
    TryNextBallAdd();
}

void BallCallManager::HandleBallAddAudioComplete() {
    _audioComplete = true;
    CheckCallStrategyState();
}

void BallCallManager::HandleBallAddAnimationComplete() {
    _animationComplete = true;
    CheckCallStrategyState();
}

void BallCallManager::TryNextBallAdd() {
    if (_current || _waiting.empty()) return;
    _current = std::move(_waiting.front());
    _waiting.pop_front();
    _shownSince = _clock->Elapsed();
    _audioComplete = _animationComplete = false;

    // Listeners may report completion immediately. The next ball must wait until all listeners have received this ball.
    _isAnnouncing = true;
    _actionRegistry->TriggerAction("zidor_add_ball_start", *_current);
    _isAnnouncing = false;
    if (_audioComplete || _animationComplete) CheckCallStrategyState();
}

void BallCallManager::CheckCallStrategyState() {
    if (_current && !_isAnnouncing && IsCurrentBallDone()) CurrentBallDone();
}

bool BallCallManager::IsCurrentBallDone() const {
    switch (_isCatchingUp && _config ? _config->CallCatchupStrategy : CallStrategy::AnimationEndAndAudioEnd) {
    case CallStrategy::None: return true;
    case CallStrategy::AnimationEnd:
    case CallStrategy::AnimationEnd_ForceAudioEnd: return _animationComplete;
    case CallStrategy::AnimationEndAndAudioEnd: return _animationComplete && _audioComplete;
    }
    return true;
}

void BallCallManager::CurrentBallDone() {
    _actionRegistry->TriggerAction("zidor_add_ball_done", *std::exchange(_current, std::nullopt));
    if (_isCatchingUp && _waiting.empty()) {
        QzLogger::LogWarning(cLogChannel, "Ball Calls catchup complete");
        _isCatchingUp = _wasReconnected = false;
    }
    TryNextBallAdd();
}

void BallCallManager::Update() {
    if (!_current || _waiting.empty() || _clock->Elapsed() - _shownSince < cBallCallTimeout) return;
    QzLogger::LogWarning(cLogChannel, "Zidor Ball Calls timeout");
    CurrentBallDone();
}

} // namespace Brackwen::Client
