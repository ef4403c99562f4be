#pragma once
// Sends the telemetry records of the simulation and of the client. The statistics service receives all records. The
// publisher's streams only receive the records that are meant for them.
//
// Telemetry is only sent in online sessions, and only if the configuration contains an address for it:
// "qzstats.serverUrl", or "orvenna.url" with the names of the streams, "orvenna.delivery_stream_name.firehose" and
// "….kinesis". "orvenna.identity_pool_id" and "orvenna.kinesis_stream_partition_key" are sent with the records.
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "engine/device/Preferences.h"
#include "features/services/telemetry/ClientRecords.h"
#include "features/services/telemetry/RecordStreams.h"
#include "features/services/telemetry/StatsService.h"
#include "screens/ClientReports.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/SimulationHost.h"
#include "session/MetaSessionProvider.h"
#include "session/accounts/PhoneSdks.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/telemetry/TelemetryReceiver.h"

namespace Brackwen::Client {

class GameTelemetry final : public Object,
                            public IClientTelemetry,
                            public DeferredClient::IClientSystem,
                            public DeferredClient::IPerFrameUpdate {
public:
    static bool IsWanted(Container& services);
    explicit GameTelemetry(Container& services);

    const Ref<TelemetryReceiver>& Root() const noexcept { return _root; } // receives the simulation's records

    void StartupTiming(const std::string& milestone, TimeSpan sinceStart) override;
    void DailyRetention(int32_t daysSinceInstall) override;
    void Performance(const std::string& location, const Fields& fields) override;
    void ClientException(const std::string& message, const std::string& stackTrace, bool wasShown,
                         const std::string& platform, const std::string& version,
                         const std::string& occurredAt) override;
    void LogEvent(const Ref<TelemetryEvent>& event) override;
    bool IsNetworkGood() const override { return _stats->IsNetworkGood(); }
    void Flush() override { _stats->Flush(); }

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool willRestart) override;
    int32_t Priority() const override { return 0; }
    void Update(float) override;

private:
    void OnHosted(const DeferredClient::SimulationHostedEvent& event);
    void AddStreams(const Ref<Engine::IQzHttpClient>& http);
    void ReportLoss(const std::string& why) const;
    void RecordDevice();
    // SendToStats and SendToStreams only add the client's fields. The simulation's records already have the player's
    // fields, except for those that the content removes.
    void SendToStats(const Ref<TelemetryEvent>& record);
    void SendToStreams(const Ref<TelemetryEvent>& record);
    // SendClientRecord and SendClientRecordToBoth send the client's own records, and add the player's fields, too.
    void SendClientRecord(const Ref<TelemetryEvent>& record);       // only to the statistics service
    void SendClientRecordToBoth(const Ref<TelemetryEvent>& record); // also to the publisher's streams
    void AddClientFields(TelemetryEvent& record) const;
    DateTime Now() const;

    const WeakRef<Container> _services;
    const Ref<Config::QzConfig> _config;
    const Ref<IClock> _clock;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    const Engine::Device _device = Engine::Device::ThisOne();
    const Install _install;
    const Ref<StatsService> _stats;
    const Ref<OrvennaTelemetryStreamDispatcher> _streams;
    Ref<TelemetryReceiver> _root;
    std::string _serverSession;
    Ref<AdjustSDKManager> _attribution; // null once its ids for the device have been reported
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
