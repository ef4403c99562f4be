#pragma once
// Reports how long players wait between the lobby and a room. One record is sent when the loading curtain closes, and
// another one, with the waiting time, when the curtain opens.
#include "game/MetaSimulation.h"
#include "runtime/time/Clock.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/telemetry/TelemetryReceiver.h"

namespace Brackwen::Client {

class LoadingTimes final : public Object, public DeferredClient::IClientSystem {
public:
    LoadingTimes(Ref<TelemetryReceiver> telemetry, Ref<ISimulationProvider<MetaSimulation>> player, Ref<IClock> clock,
                 Ref<UIActionRegistry> actions)
        : _telemetry(std::move(telemetry)), _player(std::move(player)), _clock(std::move(clock)),
          _registry(std::move(actions)) {}

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _actions.UnsubscribeAll(); }

private:
    void Emit(bool isStarting, int64_t seconds) const;

    const Ref<TelemetryReceiver> _telemetry;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<IClock> _clock;
    const Ref<UIActionRegistry> _registry;
    ActionSubscriber _actions;
    std::optional<TimeSpan> _since; // when the player began to wait; empty if the player isn't waiting
    LoadingMessages _reason = LoadingMessages::Loading;
};

} // namespace Brackwen::Client
