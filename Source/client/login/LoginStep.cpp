#include "client/login/LoginStep.h"

#include "core/logging/QzLogger.h"
#include "runtime/Heap.h"
#include "session/diagnostics/LoginTelemetry.h"

namespace Brackwen::Client {

Task<> LoginStep::PerformAsync() {
    const Ref<Container> services = _services.Lock();
    const auto trail = services->Resolve<CrashlyticsDebugger>();
    _completed = false;
    if (_told.Number != ELoginFlowStep::NA) trail->OnStartLF(_told.Number);
    if (_work) {
        const Timer warning = WarnIfTooLong(*services);
        co_await _work(); // if this fails, the warning is still sent
        warning.Cancel();
    }
    _completed = static_cast<bool>(_work);
    if (!_told.Timing.empty()) ReportTiming(*services);
    if (_told.Number == ELoginFlowStep::Enter_Metagame)
        QzLogger::LogForced("LoginFlow", "ENTER META GAME: {0} bytes of memory", Heap::Read().used);
    if (_told.Number != ELoginFlowStep::NA) trail->OnFinishLF(_told.Number);
}

Timer LoginStep::WarnIfTooLong(Container& services) const {
    if (_told.Timing.empty() || !services.Has<IClientTelemetry>()) return {};
    const int32_t milliseconds = std::min(3 * _told.UsualMilliseconds, 18'000);
    const auto clock = services.Resolve<IClock>();
    return clock->CallAt(clock->Elapsed() + TimeSpan::FromMilliseconds(milliseconds),
                         [telemetry = services.Resolve<IClientTelemetry>(), step = _told.Timing, milliseconds] {
                             telemetry->LogEvent(StartupTimeoutWarning(step, milliseconds));
                         });
}

void LoginStep::ReportTiming(Container& services) const {
    const TimeSpan sinceStart = services.Resolve<LoginStopwatch>()->Elapsed();
    if (services.Has<IClientTelemetry>()) services.Resolve<IClientTelemetry>()->StartupTiming(_told.Timing, sinceStart);
    QzLogger::LogNormal("StartupTimingEvent", "PerformAsync _eventName {0} - took {1} ms", _told.Timing,
                        static_cast<int64_t>(sinceStart.TotalMilliseconds()));
}

} // namespace Brackwen::Client
