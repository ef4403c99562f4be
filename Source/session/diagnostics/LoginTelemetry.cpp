#include "session/diagnostics/LoginTelemetry.h"

#include "runtime/text/Format.h"
#include "runtime/text/TimeText.h"
#include "runtime/time/Clock.h"
#include "session/diagnostics/FailureText.h"

namespace Brackwen::Client {

static void Send(Container& services, const Ref<TelemetryEvent>& event) {
    if (services.Has<IClientTelemetry>()) services.Resolve<IClientTelemetry>()->LogEvent(event);
}

Ref<TelemetryEvent> LoginTiming(TelemetryType type, const std::string& eventType) {
    auto event = New<TelemetryEvent>(type);
    event->Categories = {{"cat_01", "timing"}, {"cat_02", "login"}, {"cat_03", ""}};
    event->AdditionalDetails.Set("event_type", eventType);
    return event;
}

Task<> ReportFetch(Ref<Container> services, std::string resource, TelemetryType endType, std::function<Task<>()> fetch,
                   FetchDetails details) {
    const auto clock = services->Resolve<IClock>();
    const TimeSpan start = clock->Elapsed();
    Send(*services, LoginTiming(TelemetryType::LoginTimingStart, "fetch_" + resource + "_start"));
    // Calls fetch() only after the first record has been sent, because it may load files before it returns.
    const Task<> fetched = fetch();
    co_await fetched.End();
    const std::exception_ptr failure = fetched.HasFailed() ? fetched.Failure() : nullptr;
    const auto end = LoginTiming(endType, "fetch_" + resource + "_end");
    end->AdditionalDetails.Set("error_string", failure ? FailureText::Of(failure).trace : "");
    if (details) end->SetAdditionalDetails(details(failure));
    end->AdditionalDetails.Set("elapsed", Format("{0:F}", (clock->Elapsed() - start).TotalSeconds()));
    Send(*services, end);
    fetched.ThrowUnlessSucceeded();
}

void ReportSessionStep(Container& services, const std::string& step, TimeSpan sinceStart) {
    const auto event = New<TelemetryEvent>(TelemetryType::SessionStart);
    event->InputParams = {{"tag", step}, {"elapsed_time", TextOf(sinceStart)}};
    Send(services, event);
}

Ref<TelemetryEvent> StartupTimeoutWarning(const std::string& step, int32_t milliseconds) {
    auto event = New<TelemetryEvent>(TelemetryType::StartupTimeoutWarning);
    event->Categories = {{"cat_01", "login_timeout_warn"}, {"cat_02", step}, {"cat_03", ""}};
    event->AdditionalDetails.Set("timeout", milliseconds);
    return event;
}

} // namespace Brackwen::Client
