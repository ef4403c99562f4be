#pragma once
// Reports how well the game and the device run: whenever a screen triggers "send_performance_metric", and at the
// intervals that the configuration's "qzstats" sets for each metric, in seconds: "frameTimeReportInterval",
// "monoHeapReportInterval", "osMemoryReportInterval", "systemUptimeReportInterval", "batteryReportInterval".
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
    // Each report includes `place`: where the player is.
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
        TimeSpan Interval = {}, Next = {}; // an interval of zero: only on request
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
