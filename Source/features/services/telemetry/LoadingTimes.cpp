#include "features/services/telemetry/LoadingTimes.h"

#include "game/telemetry/BrackwenTelemetry.h"

#include <cmath>

namespace Brackwen::Client {

void LoadingTimes::Initialize() {
    _actions.On(_registry, "show_ball_loading", this, [](LoadingTimes& self, LoadingMessages reason) {
        self._since = self._clock->Elapsed();
        self._reason = reason;
        self.Emit(true, 0);
    });
    _actions.On(_registry, "hide_ball_loading", this, [](LoadingTimes& self) {
        if (!self._since) return;
        const TimeSpan waited = self._clock->Elapsed() - *std::exchange(self._since, std::nullopt);
        self.Emit(false, std::lrint(waited.TotalSeconds()));
    });
}

void LoadingTimes::Emit(bool isStarting, int64_t seconds) const {
    const Ref<MetaSimulation> player = _player->Sim();
    Sim::BrackwenTelemetry::Emit(_telemetry, TelemetryType::LoadTimes,
                                 {{"enteringFeature", _reason != LoadingMessages::Loading},
                                  {"startingLoad", isStarting},
                                  {"load_time", seconds}},
                                 player ? std::optional(player->Now()) : std::nullopt);
}

} // namespace Brackwen::Client
