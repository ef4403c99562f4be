#include "screens/frame/PerformanceMetricsTracker.h"

#include "core/config/QzConfig.h"
#include "engine/device/Vitals.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

using Engine::Vitals;

PerformanceMetricsTracker::PerformanceMetricsTracker(Container& services, const World& world,
                                                     std::function<std::string()> place)
    : _clock(services.Resolve<IClock>()), _telemetry(services.TryResolve<IClientTelemetry>()),
      _registry(services.Resolve<UIActionRegistry>()), _world(world), _place(std::move(place)) {
    using Fields = IClientTelemetry::Fields;
    _metrics = {{"batteryReportInterval",
                 [](float) {
                     const Vitals now = Vitals::Read();
                     return Fields{{"battery_level", TextOf(now.BatteryLevel)}, {"battery_state", now.BatteryState}};
                 }},
                {"frameTimeReportInterval",
                 [](float seconds) {
                     return Fields{{"frame_rate", Format("{0:0.000}", seconds > 0 ? 1 / seconds : 0.0f)},
                                   {"frame_time", Format("{0:0.000}", seconds)}};
                 }},
                {"monoHeapReportInterval",
                 [](float) {
                     const Vitals now = Vitals::Read();
                     return Fields{{"mono_heap_used_size", TextOf(now.HeapUsed)},
                                   {"mono_heap_reserved_size", TextOf(now.HeapReserved)}};
                 }},
                {"osMemoryReportInterval",
                 [](float) {
                     const Vitals now = Vitals::Read();
                     return Fields{{"used_os_memory", TextOf(now.Memory)}, {"free_os_memory", TextOf(now.FreeMemory)}};
                 }},
                {"systemUptimeReportInterval", [](float) {
                     return Fields{{"system_uptime", TextOf(Vitals::Read().Uptime.ticks / 10)}}; // microseconds
                 }}};
    const auto config = services.Resolve<Config::QzConfig>();
    for (Metric& metric : _metrics)
        metric.Interval = TimeSpan::FromSeconds(std::max(0, config->GetValue<int32_t>("qzstats." + metric.Setting)));
}

void PerformanceMetricsTracker::Initialize() {
    for (Metric& metric : _metrics) metric.Next = _clock->Elapsed() + metric.Interval;
    _actions.On(_registry, "send_performance_metric", this, [](PerformanceMetricsTracker& self) {
        for (const Metric& metric : self._metrics) self.Send(metric);
    });
}

void PerformanceMetricsTracker::Update(float) {
    _averageSeconds += (_world.RealFrameSeconds() - _averageSeconds) * 0.1f;
    const TimeSpan now = _clock->Elapsed();
    for (Metric& metric : _metrics) {
        if (metric.Interval <= TimeSpan::Zero || now < metric.Next) continue;
        Send(metric);
        metric.Next = now + metric.Interval;
    }
}

void PerformanceMetricsTracker::Send(const Metric& metric) const {
    if (_telemetry) _telemetry->Performance(_place(), metric.Measure(_averageSeconds));
}

} // namespace Brackwen::Client
