#pragma once
// Controls the speed of game time: 1 is real time, and 0 stops game time. Animations and delays in game time follow
// this speed.
//
//     timeScale->SetMetaSimScale(0);                  // pauses the game
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class EngineTimeScaleManager final : public Object {
public:
    explicit EngineTimeScaleManager(ScaledClock& gameTime) : _gameTime(gameTime) { UpdateEngineTimeScale(); }

    float MetaSimScale() const noexcept { return _metaSimScale; }
    void SetMetaSimScale(float scale) { SetScaler(_metaSimScale, scale); }
    // Sets `scaler`, a factor of the time scale, and updates the time scale if the value has changed.
    void SetScaler(float& scaler, float newValue) {
        if (std::exchange(scaler, newValue) != newValue) UpdateEngineTimeScale();
    }
    void UpdateEngineTimeScale() { _gameTime.TimeScale = _metaSimScale; }

private:
    ScaledClock& _gameTime;
    float _metaSimScale = 1;
};

} // namespace Brackwen::Client
