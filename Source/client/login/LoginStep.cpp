#include "client/login/LoginStep.h"

#include "core/logging/QzLogger.h"
#include "runtime/Heap.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"
#include "session/diagnostics/LoginTelemetry.h"

namespace Brackwen::Client {

Task<> LoginStep::PerformAsync() {
    const Ref<Container> services = _services.Lock();
    const auto trail = services->Resolve<CrashlyticsDebugger>();
    _completed = false;
    if (_report.Number != ELoginFlowStep::NA) trail->OnStartLF(_report.Number);
    if (_work) {
        CancellationTokenSource warning;
        WarnIfTooLong(warning.GetToken());
        co_await _work(); // if the work fails, the warning is still sent
        warning.Cancel();
    }
    _completed = static_cast<bool>(_work);
    if (!_report.Timing.empty()) ReportTiming(*services);
    if (_report.Number == ELoginFlowStep::Enter_Metagame)
        QzLogger::LogForced("LoginFlow", "ENTER META GAME: {0} bytes of memory", Heap::Read().used);
    if (_report.Number != ELoginFlowStep::NA) trail->OnFinishLF(_report.Number);
}

static Task<> WarnAfter(int32_t milliseconds, std::string step, WeakRef<Container> services,
                        CancellationToken cancellation) {
    const auto clock = services.Lock()->Resolve<IClock>();
    co_await Delay(*clock, TimeSpan::FromMilliseconds(milliseconds), cancellation);
    services.Lock()->Resolve<IClientTelemetry>()->LogEvent(StartupTimeoutWarning(step, milliseconds));
}

void LoginStep::WarnIfTooLong(const CancellationToken& cancellation) const {
    if (_report.Timing.empty() || !_services.Lock()->Has<IClientTelemetry>()) return;
    DeferredClient::ForgetTask(
        WarnAfter(std::min(3 * _report.UsualMilliseconds, 18'000), _report.Timing, _services, cancellation));
}

void LoginStep::ReportTiming(Container& services) const {
    const TimeSpan sinceStart = services.Resolve<LoginStopwatch>()->Elapsed();
    if (services.Has<IClientTelemetry>())
        services.Resolve<IClientTelemetry>()->StartupTiming(_report.Timing, sinceStart);
    QzLogger::LogNormal("StartupTimingEvent", "PerformAsync _eventName {0} - took {1} ms", _report.Timing,
                        static_cast<int64_t>(sinceStart.TotalMilliseconds()));
}

} // namespace Brackwen::Client
