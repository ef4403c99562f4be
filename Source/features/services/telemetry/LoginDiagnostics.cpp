#include "features/services/telemetry/LoginDiagnostics.h"

#include "core/logging/QzLogger.h"
#include "features/services/telemetry/ClientRecords.h"
#include "game/EventDomains.h"
#include "game/player/Player.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/QzAuth.h"
#include "session/online/OnlineSession.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

LoginDiagnostics::LoginDiagnostics(Container& services)
    : _telemetry(services.Resolve<IClientTelemetry>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()), _accounts(services.Resolve<SecureStorage>()),
      _http(services.Resolve<Engine::IQzHttpClient>()), _clock(services.Resolve<IClock>()),
      _server(services.Resolve<Config::QzConfig>()->GetValue<std::string>("appUrl")),
      _client(services.Resolve<Config::QzConfig>()->GetValue<std::string>("client")),
      _deviceId(Install{InstallId(*services.Resolve<Engine::Preferences>())}.ClientUserId()) {}

void LoginDiagnostics::Initialize() {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &LoginDiagnostics::OnStep});
    DeferredClient::ForgetTask(Ping());
}

void LoginDiagnostics::OnStep(const CrashlyticsCustomEvent& event) {
    _hasSession |=
        event.source == LoginDiagnosticsEventSource::ON_LOGIN_FLOW_STEP_FINISHED && event.step == "Create_Session";
    const Ref<MetaSimulation> player = _player->Sim();
    const bool hasServerVersion = player && !player->ServerVersion.empty();
    const auto record = New<TelemetryEvent>(TelemetryType::LoginDiagnostics);
    record->Categories = {{"cat_01", "debug"}, {"cat_02", "loading"}, {"cat_03", "diagnostics"}};
    record->AdditionalDetails = {
        {"qzid", player ? std::to_string(player->Player()->QzID()) : QzAuth::LastPlayerID(*_accounts)},
        {"client_version", _client},
        {"server_version", hasServerVersion ? player->ServerVersion
                           : _hasSession    ? "Custom server"
                                            : ""},
        {"device_model", _device.Model},
        {"device_id", _deviceId},
        {"platform", cPlatform},
        {"event_source", TextOf(event.source)},
        {"new_step", event.step},
        {"started_steps", event.startedLoginFlowSteps},
        {"finished_steps", event.finishedLoginFlowSteps},
        {"ping", _ping}};
    _telemetry->LogEvent(record);
}

Task<> LoginDiagnostics::Ping() {
    const TimeSpan start = _clock->Elapsed();
    const auto answer = _http->StartRequest({.Url = _server + "/now"});
    co_await answer.End();
    if (answer.HasSucceeded())
        _ping = static_cast<int64_t>((_clock->Elapsed() - start).TotalMilliseconds());
    else if (answer.HasFailed())
        QzLogger::LogNormal("LoginDiagnostics", "No answer to a ping: {0}", MessageOf(answer.Failure()));
}

} // namespace Brackwen::Client
