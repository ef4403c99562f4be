#pragma once
// The speed of the game's time: 1 is as fast as real time, 0 is a standstill. Whatever is drawn or delayed in game
// time follows it.
//
//     timeScale->SetMetaSimScale(0);                  // a pause
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class EngineTimeScaleManager final : public Object {
public:
    explicit EngineTimeScaleManager(ScaledClock& gameTime) : _gameTime(gameTime) { UpdateEngineTimeScale(); }

    float MetaSimScale() const noexcept { return _metaSimScale; }
    void SetMetaSimScale(float scale) { SetScaler(_metaSimScale, scale); }
    // Changes any number on which the scale depends. If it is a new value, the scale is applied again.
    void SetScaler(float& scaler, float newValue) {
        if (std::exchange(scaler, newValue) != newValue) UpdateEngineTimeScale();
    }
    void UpdateEngineTimeScale() { _gameTime.TimeScale = _metaSimScale; }

private:
    ScaledClock& _gameTime;
    float _metaSimScale = 1;
};

} // namespace Brackwen::Client
