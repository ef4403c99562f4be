#include "screens/frame/PerformanceMetricsTracker.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

static constexpr const char* cFrameTime = "frameTimeReportInterval";

PerformanceMetricsTracker::PerformanceMetricsTracker(const Config::QzConfig& config, Ref<IClock> clock,
                                                     Ref<IClientTelemetry> telemetry, const World& world)
    : _clock(std::move(clock)), _telemetry(std::move(telemetry)), _world(world),
      _interval(TimeSpan::FromSeconds(std::max(0, config.GetValue<int32_t>(std::string("qzstats.") + cFrameTime)))) {}

void PerformanceMetricsTracker::Update(float) {
    _averageSeconds += (_world.RealFrameSeconds() - _averageSeconds) * 0.1f;
    if (_interval <= TimeSpan::Zero || _clock->Elapsed() < _nextUpdate) return;
    Send();
    ScheduleNextUpdate();
}

void PerformanceMetricsTracker::FireMetric(std::string_view metricName) {
    if (metricName == cFrameTime) Send();
}

void PerformanceMetricsTracker::Send() const {
    if (!_telemetry) return;
    _telemetry->Performance(Location ? Location() : "",
                            {{"frame_rate", Format("{0:0.000}", _averageSeconds > 0 ? 1 / _averageSeconds : 0.0f)},
                             {"frame_time", Format("{0:0.000}", _averageSeconds)}});
}

} // namespace Brackwen::Client
