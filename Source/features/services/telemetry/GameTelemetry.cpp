#include "features/services/telemetry/GameTelemetry.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/MetaSimulation.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/TelemetryChain.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/online/OnlineSession.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Brackwen::Client {

bool GameTelemetry::IsWanted(Container& services) {
    const auto config = services.Resolve<Config::QzConfig>();
    return services.Resolve<EnginePrefsDrivenConfig>()->ConnectionMode == SessionConnectionMode::Online &&
           (!config->GetValue<std::string>("qzstats.serverUrl").empty() ||
            !config->GetValue<std::string>("orvenna.url").empty());
}

static Ref<TelemetryReceiver> Last(GameTelemetry* telemetry, void (GameTelemetry::*send)(const Ref<TelemetryEvent>&)) {
    const auto receiver = New<DeferredSim::DelegateTelemetryReceiver>();
    receiver->AddOnTelemetryEvent(WeakDelegate(telemetry, send));
    return receiver;
}

GameTelemetry::GameTelemetry(Container& services)
    : _config(services.Resolve<Config::QzConfig>()), _clock(services.Resolve<IClock>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _install{InstallId(*services.Resolve<Engine::Preferences>())},
      _stats(New<StatsService>(StatsService::Settings::FromConfig(*_config), _clock,
                               services.Resolve<Engine::IQzHttpClient>())),
      _streams(New<OrvennaTelemetryStreamDispatcher>(
          *_config, services.Resolve<IProtoResolver>(), [self = WeakTo(this)](const std::string& message) {
              const auto record = New<TelemetryEvent>(TelemetryType::DebugLog);
              record->Categories = {{"cat_01", "debug"}, {"cat_02", ""}, {"cat_03", ""}};
              record->AdditionalDetails.Set("message", message);
              if (const auto telemetry = self.Lock()) telemetry->SendToStats(record);
          })) {
    if (const auto url = _config->GetValue<std::string>("orvenna.url"); !url.empty())
        for (const char* stream : {"firehose", "kinesis"}) {
            const auto name = _config->GetValue<std::string>(Format("orvenna.delivery_stream_name.{0}", stream));
            if (!name.empty())
                _streams->Add(stream,
                              New<HttpRecordStream>(services.Resolve<Engine::IQzHttpClient>(), url + "/" + name));
        }
    _root = Sim::MakeTelemetryChain(
        {.Store = [store = services.Resolve<DeferredSim::IPersistencyStore>()] { return store; },
         .Content = services.Resolve<IProtoResolver>(),
         .Publisher = Last(this, &GameTelemetry::SendToStreams),
         .Stats = Last(this, &GameTelemetry::SendToStats)});
    _stats->UploadFailed = [](const std::string& why) { QzLogger::LogWarning("QzStats", "Upload failed: {0}", why); };
}

void GameTelemetry::Initialize() {
    const auto presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, [this](const MetaSessionCreated& event) {
        _serverSession = event.Session->Configuration().SessionId;
    });
    _subscriber.SubscribeGlobal(presentation, {this, &GameTelemetry::OnHosted});
    _stats->StartSession({{"install_id", _install.InstallId},
                          {"client_user_id", _install.ClientUserId()},
                          {"client", _config->GetValue<std::string>("client")}});
    for (const auto& record : {ClientSessionRecord(_install, _device, *_config), SystemInfoRecord(_device)}) {
        SendToStreams(New<TelemetryEvent>(*record));
        SendToStats(record);
    }
}

void GameTelemetry::Shutdown(bool) {
    _stats->Flush();
    _subscriber.UnsubscribeAll();
}

DateTime GameTelemetry::Now() const { return _player->Sim() ? _player->Sim()->Now().ToDateTime() : _clock->UtcNow(); }

void GameTelemetry::Complete(TelemetryEvent& record) const {
    AddPlayerFields(record.AdditionalDetails, _player->Sim(), _clock->UtcNow());
    AddClientStandardFields(record.AdditionalDetails, _player->Sim(), *_config, _stats->Current(), _serverSession);
}

void GameTelemetry::SendToStats(const Ref<TelemetryEvent>& record) {
    Complete(*record);
    _stats->LogEvent(record->ToJson());
}

void GameTelemetry::SendToStreams(const Ref<TelemetryEvent>& record) {
    Complete(*record);
    _streams->SendTelemetryEvent(*record, Now());
}

// Those without categories say only what happened: they get their form as the records of the rules do.
void GameTelemetry::LogEvent(const Ref<TelemetryEvent>& event) {
    event->Categories.IsEmpty() ? _root->HandleEvent(event) : SendToStats(event);
}

void GameTelemetry::StartupTiming(const std::string& milestone, TimeSpan sinceStart) {
    SendToStats(StartupTimingRecord(milestone, sinceStart, _device));
}

void GameTelemetry::DailyRetention(int32_t daysSinceInstall) { SendToStats(DailyRetentionRecord(daysSinceInstall)); }

void GameTelemetry::Performance(const std::string& location, const Fields& fields) {
    JsonObject inputs{{"location", location}};
    for (const auto& [name, value] : fields) inputs.Set(name, value);
    Sim::BrackwenTelemetry::Emit(_root, TelemetryType::Performance, std::move(inputs));
}

void GameTelemetry::ClientException(const std::string& message, const std::string& stackTrace, bool wasShown,
                                    const std::string& platform, const std::string& version,
                                    const std::string& whenItWas) {
    const auto now = static_cast<int64_t>((_clock->UtcNow() - DateTime::UnixEpoch).TotalMilliseconds());
    Sim::BrackwenTelemetry::Emit(_root, TelemetryType::Exception,
                                 {{"message", message},
                                  {"stackTrace", stackTrace},
                                  {"visible", wasShown},
                                  {"platform", platform},
                                  {"version", version},
                                  {"orig_time", whenItWas.empty() ? std::to_string(now) : whenItWas}});
}

// The player is signed in.
void GameTelemetry::OnHosted(const DeferredClient::SimulationHostedEvent& event) {
    const auto player = event.HostedSim.As<MetaSimulation>();
    if (!player) return;
    const auto version = _config->GetValue<std::string>("bundleVersion");
    const StatsService::Session& session = _stats->Current();
    const auto test = player->AbMetaData();
    Sim::BrackwenTelemetry::Emit(_root, TelemetryType::SessionStart,
                                 {{"client_user_id", _install.ClientUserId()},
                                  {"install_id", _install.InstallId},
                                  {"server_version", player->ServerVersion},
                                  {"corvath_support_code", player->CorvathSupportCode},
                                  {"install", player->DaysSinceInstall() < 2},
                                  {"qzid", std::to_string(player->Player()->QzID())},
                                  {"ipadr", session.Address},
                                  {"geo_cc", session.Country},
                                  {"geo_rgn", session.Region},
                                  {"client", _config->GetValue<std::string>("client")},
                                  {"server", _config->GetValue<std::string>("server")},
                                  {"environment", _config->GetValue<std::string>("environment")},
                                  {"app_version", version},
                                  {"build_number", GetBuildNumber(version)},
                                  {"dev_model", _device.Model},
                                  {"dev_os", _device.System},
                                  {"platform", "Linux"},
                                  {"test_id", test ? test->TestId() : ""},
                                  {"test_group", test ? std::to_string(test->AbValue()) : ""},
                                  {"tag", "login"}});
}

} // namespace Brackwen::Client
