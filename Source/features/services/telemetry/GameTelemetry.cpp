#include "features/services/telemetry/GameTelemetry.h"

#include "content/patches/DCCSegmentTracker.h"
#include "engine/ui/Screen.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/settings/ProtoDeviceLevels.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/Snapshots.h"
#include "game/telemetry/TelemetryChain.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/ui/root/UIManager.h"
#include "session/accounts/PhoneSdks.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/online/OnlineSession.h"
#include "simulation/telemetry/TelemetryReceivers.h"

namespace Brackwen::Client {

QZ_EXCEPTION(QzStatsUploadException, Exception, "Statistics were lost.");

static constexpr const char* cDeviceRankKey = "device_rank";

bool GameTelemetry::IsWanted(Container& services) {
    const auto config = services.Resolve<Config::QzConfig>();
    return services.Resolve<EnginePrefsDrivenConfig>()->ConnectionMode == SessionConnectionMode::Online &&
           (!config->GetValue<std::string>("qzstats.serverUrl").empty() ||
            !config->GetValue<std::string>("orvenna.url").empty());
}

static Ref<TelemetryReceiver> ReceiverThatCalls(GameTelemetry* telemetry,
                                                void (GameTelemetry::*send)(const Ref<TelemetryEvent>&)) {
    const auto receiver = New<DeferredSim::DelegateTelemetryReceiver>();
    receiver->AddOnTelemetryEvent(WeakDelegate(telemetry, send));
    return receiver;
}

GameTelemetry::GameTelemetry(Container& services)
    : _services(RefTo(&services)), _config(services.Resolve<Config::QzConfig>()), _clock(services.Resolve<IClock>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _install{InstallId(*services.Resolve<Engine::Preferences>())},
      _stats(New<StatsService>(StatsService::Settings::FromConfig(*_config), _clock,
                               services.Resolve<Engine::IQzHttpClient>())),
      _streams(New<OrvennaTelemetryStreamDispatcher>(
          *_config, services.Resolve<IProtoResolver>(), [self = WeakTo(this)](const std::string& message) {
              const auto record = New<TelemetryEvent>(TelemetryType::DebugLog);
              record->Categories = {{"cat_01", "debug"}, {"cat_02", ""}, {"cat_03", ""}};
              const auto telemetry = self.Lock();
              if (!telemetry) return;
              const Ref<MetaSimulation> player = telemetry->_player->Sim();
              record->AdditionalDetails.Set("message", message);
              record->AdditionalDetails.Set("qzid", player ? JsonValue(player->Player()->QzID()) : JsonValue());
              telemetry->_stats->LogEvent(record->ToJson());
          })) {
    AddStreams(services.Resolve<Engine::IQzHttpClient>());
    _root = Sim::MakeTelemetryChain(
        {.Store = [store = services.Resolve<DeferredSim::IPersistencyStore>()] { return store; },
         .Content = services.Resolve<IProtoResolver>(),
         .Publisher = ReceiverThatCalls(this, &GameTelemetry::SendToStreams),
         .Stats = ReceiverThatCalls(this, &GameTelemetry::SendToStats),
         .SegmentOf = [trackers = services.Resolve<DCC::Shared::DCCSegmentTracker_Multi>()](
                          int32_t id) { return trackers->TryGetSegmentOwner(id); }});
    if (services.Resolve<EnginePrefsDrivenConfig>()->EnableTelemetryLogging) {
        const auto logged = New<DeferredSim::LoggingTelemetryReceiver>();
        logged->SetNextReceiver(std::exchange(_root, logged));
    }
    _stats->UploadFailed = [self = WeakTo(this)](const std::string& why) {
        if (const auto telemetry = self.Lock()) telemetry->ReportLoss(why);
    };
}

void GameTelemetry::AddStreams(const Ref<Engine::IQzHttpClient>& http) {
    const auto setting = [&](const std::string& key) { return _config->GetValue<std::string>("orvenna." + key); };
    const std::string url = setting("url");
    for (const std::string stream : {"firehose", "kinesis"}) {
        const std::string name = setting("delivery_stream_name." + stream);
        if (url.empty() || name.empty()) continue;
        Engine::HttpHeaders headers{{"Identity-Pool", setting("identity_pool_id")}};
        if (stream == "kinesis") headers["Partition-Key"] = setting("kinesis_stream_partition_key");
        _streams->Add(stream, New<HttpRecordStream>(http, url + "/" + name, headers));
    }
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
    RecordDevice();
    _attribution = _services.Lock()->Resolve<AdjustSDKManager>();
}

// Sends the device's rank from the last session, because the content that ranks devices isn't loaded yet.
void GameTelemetry::RecordDevice() {
    Container& services = *_services.Lock();
    const auto screen = services.Has<UIManager>() ? Engine::Screen::Of(*services.Resolve<UIManager>()).Size : Vec2();
    SendClientRecordToBoth(ClientSessionRecord(_install, _device, *_config));
    SendClientRecordToBoth(SystemInfoRecord(_device, Engine::GraphicsDevice::Current(), screen,
                                            services.Resolve<Engine::Preferences>()->GetInt(cDeviceRankKey)));
}

void GameTelemetry::Update(float) {
    _stats->Update();
    const std::string platformId = _attribution ? _attribution->GetGoogleAdId() : "";
    if (!platformId.empty())
        SendClientRecordToBoth(
            AttributionRecord(std::exchange(_attribution, nullptr)->GetAdid(), platformId, *_config));
}

// Reports lost records without showing the player an error.
void GameTelemetry::ReportLoss(const std::string& why) const {
    const Ref<Container> services = _services.Lock();
    if (!services) return; // the client has shut down
    services->Resolve<ExceptionManager>()->HandleException(std::make_exception_ptr(QzStatsUploadException(why)),
                                                           ExceptionPresentation::Minor,
                                                           {.ContextHint = "StatUploadFailed"});
}

void GameTelemetry::Shutdown(bool) {
    _stats->Flush();
    _subscriber.UnsubscribeAll();
}

DateTime GameTelemetry::Now() const { return _player->Sim() ? _player->Sim()->Now().ToDateTime() : _clock->UtcNow(); }

void GameTelemetry::AddClientFields(TelemetryEvent& record) const {
    AddClientStandardFields(record.AdditionalDetails, _player->Sim(), *_config, _stats->Current(), _serverSession);
}

void GameTelemetry::SendClientRecord(const Ref<TelemetryEvent>& record) {
    AddPlayerFields(record->AdditionalDetails, _player->Sim(), _clock->UtcNow());
    SendToStats(record);
}

void GameTelemetry::SendToStats(const Ref<TelemetryEvent>& record) {
    AddClientFields(*record);
    _stats->LogEvent(record->ToJson());
}

void GameTelemetry::SendToStreams(const Ref<TelemetryEvent>& record) {
    AddClientFields(*record);
    _streams->SendTelemetryEvent(*record, Now());
}

void GameTelemetry::SendClientRecordToBoth(const Ref<TelemetryEvent>& record) {
    AddPlayerFields(record->AdditionalDetails, _player->Sim(), _clock->UtcNow());
    if (!_player->Sim()) record->AdditionalDetails.Set("early_event", true);
    SendToStreams(New<TelemetryEvent>(*record));
    SendToStats(record);
}

// Events without categories are sent through the telemetry chain, because the chain adds the categories.
void GameTelemetry::LogEvent(const Ref<TelemetryEvent>& event) {
    if (event->Categories.IsEmpty())
        _root->HandleEvent(event);
    else
        SendClientRecord(event);
}

void GameTelemetry::StartupTiming(const std::string& milestone, TimeSpan sinceStart) {
    SendClientRecord(StartupTimingRecord(milestone, sinceStart, _device));
}

void GameTelemetry::DailyRetention(int32_t daysSinceInstall) {
    SendClientRecord(DailyRetentionRecord(daysSinceInstall));
}

void GameTelemetry::Performance(const std::string& location, const Fields& fields) {
    JsonObject inputs{{"location", location}};
    for (const auto& [name, value] : fields) inputs.Set(name, value);
    const Ref<MetaSimulation> player = fields.contains("system_uptime") ? _player->Sim() : nullptr;
    Sim::BrackwenTelemetry::Emit(_root, TelemetryType::Performance, std::move(inputs),
                                 player ? std::optional(player->Now()) : std::nullopt);
}

void GameTelemetry::ClientException(const std::string& message, const std::string& stackTrace, bool wasShown,
                                    const std::string& platform, const std::string& version,
                                    const std::string& occurredAt) {
    Sim::BrackwenTelemetry::Emit(_root, TelemetryType::Exception,
                                 {{"message", message},
                                  {"stackTrace", stackTrace},
                                  {"visible", wasShown},
                                  {"platform", platform},
                                  {"version", version},
                                  {"orig_time", occurredAt.empty() ? JsonValue() : occurredAt}});
}

// Called when the player has signed in.
void GameTelemetry::OnHosted(const DeferredClient::SimulationHostedEvent& event) {
    const auto player = event.HostedSim.As<MetaSimulation>();
    if (!player) return;
    const Ref<Container> services = _services.Lock();
    if (const auto levels =
            player->ProtoResolver()->GetOrDefaultByID<Sim::Proto::ProtoDeviceLevels>(HardCodedProtoIDs::DeviceLevels))
        services->Resolve<Engine::Preferences>()->SetInt(cDeviceRankKey,
                                                         static_cast<int32_t>(levels->GetDeviceLevel(_device.Model)));
    const auto attribution = services->Resolve<AdjustSDKManager>();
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
                                  {"ipint", IPAddressToNumber(session.Address)},
                                  {"geo_cc", session.Country},
                                  {"geo_rgn", session.Region},
                                  {"client", _config->GetValue<std::string>("client")},
                                  {"server", _config->GetValue<std::string>("server")},
                                  {"environment", _config->GetValue<std::string>("environment")},
                                  {"app_version", version},
                                  {"build_number", GetBuildNumber(version)},
                                  {"dev_model", _device.Model},
                                  {"dev_os", _device.System},
                                  {"platform", cPlatform},
                                  {"platform_id", cPlatformId},
                                  {"facebook_id", services->Resolve<FacebookSDKManager>()->CurrentAccessToken().UserId},
                                  {"adjust_id", attribution->GetAdid()},
                                  {"google_adjust_id", attribution->GetGoogleAdId()},
                                  {"is_tablet", _device.IsTablet()},
                                  {"test_id", test ? test->TestId() : ""},
                                  {"test_group", test ? std::to_string(test->AbValue()) : ""},
                                  {"tag", "login"}});
    Sim::Meta::ReportSnapshots(*player, "session_start");
}

} // namespace Brackwen::Client
