#pragma once
// Reports performance metrics of the game and the device. All metrics are sent when a screen triggers
// "send_performance_metric". Each metric is also sent at an interval in seconds, configured under "qzstats":
// "frameTimeReportInterval", "monoHeapReportInterval", "osMemoryReportInterval", "systemUptimeReportInterval",
// "batteryReportInterval".
//
//     systems->Register(New<PerformanceMetricsTracker>(services, world, [] { return "Territory"; }));
#include "core/injection/Container.h"
#include "runtime/time/Clock.h"
#include "screens/ClientReports.h"
#include "screens/EngineNames.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionSubscriber.h"

#include <functional>

namespace Brackwen::Client {

class PerformanceMetricsTracker final : public Object,
                                        public DeferredClient::IClientSystem,
                                        public DeferredClient::IPerFrameUpdate {
public:
    // `place` returns the player's location, which is part of each report.
    PerformanceMetricsTracker(Container& services, const World& world, std::function<std::string()> place);

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _actions.UnsubscribeAll(); }

    int32_t Priority() const override { return 0; }
    void Update(float) override; // uses real time, so it also reports during pauses

private:
    struct Metric {
        std::string Setting;
        IClientTelemetry::Fields (*Measure)(float averageSeconds);
        TimeSpan Interval = {}, Next = {}; // if Interval is zero, the metric is sent only on request
    };
    void Send(const Metric& metric) const;

    const Ref<IClock> _clock;
    const Ref<IClientTelemetry> _telemetry; // may be null
    const Ref<UIActionRegistry> _registry;
    const World& _world;
    const std::function<std::string()> _place;
    std::vector<Metric> _metrics;
    float _averageSeconds = 0;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
