#pragma once
// Reports the progress of each login: each step that begins or ends, and each problem. Each record includes the
// response time of the game's server. It is only measured when the game starts, because later requests would delay the
// login over a slow connection.
//
//     systems->Register(New<LoginDiagnostics>(services));
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "engine/device/Device.h"
#include "engine/device/Http.h"
#include "game/MetaSimulation.h"
#include "runtime/time/Clock.h"
#include "screens/ClientReports.h"
#include "screens/frame/ClientSystemManager.h"
#include "session/accounts/SecureStorage.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class LoginDiagnostics final : public Object, public DeferredClient::IClientSystem {
public:
    explicit LoginDiagnostics(Container& services);

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _subscriber.UnsubscribeAll(); }

private:
    void OnStep(const CrashlyticsCustomEvent& event);
    Task<> Ping();

    const Ref<IClientTelemetry> _telemetry;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Ref<SecureStorage> _accounts;
    const Ref<Engine::IQzHttpClient> _http;
    const Ref<IClock> _clock;
    const std::string _server, _client, _deviceId;
    const Engine::Device _device = Engine::Device::ThisOne();
    bool _hasSession = false;
    int64_t _ping = -1; // the response time in milliseconds; -1 if unknown
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
