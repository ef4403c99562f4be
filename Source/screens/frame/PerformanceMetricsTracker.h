#pragma once
// Reports how smoothly the game runs, as often as the configuration wants it: "qzstats.frameTimeReportInterval", in
// seconds. Without that, or below 1, only who asks hears of it.
//
//     systems->Register(New<PerformanceMetricsTracker>(config, clock, telemetry, screenTime));
//     tracker->FireMetric("frameTimeReportInterval");
#include "core/config/QzConfig.h"
#include "screens/EngineNames.h"
#include "screens/ShellServices.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

class PerformanceMetricsTracker final : public Object,
                                        public DeferredClient::IClientSystem,
                                        public DeferredClient::IPerFrameUpdate {
public:
    PerformanceMetricsTracker(const Config::QzConfig& config, Ref<IClock> clock, Ref<IClientTelemetry> telemetry,
                              const World& world);

    void RunOnceInitialization() override {}
    void Initialize() override { ScheduleNextUpdate(); }
    void Shutdown(bool) override {}

    int32_t Priority() const override { return 0; }
    void Update(float) override; // goes by the real time of a frame, also in a pause

    void FireMetric(std::string_view metricName);
    std::function<std::string()> Location; // where the player is; none: nowhere yet

private:
    void ScheduleNextUpdate() { _nextUpdate = _clock->Elapsed() + _interval; }
    void Send() const;

    const Ref<IClock> _clock;
    const Ref<IClientTelemetry> _telemetry; // may be empty
    const World& _world;
    const TimeSpan _interval; // zero: never by itself
    TimeSpan _nextUpdate;
    float _averageSeconds = 0;
};

} // namespace Brackwen::Client
