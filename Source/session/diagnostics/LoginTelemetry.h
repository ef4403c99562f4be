#pragma once
// Telemetry records of what the login fetches, which show how long players wait.
//
//     co_await ReportFetch(services, "protodata", TelemetryType::FetchProtodataLoginTimingEnd,
//                          [=] { return LoadContent(sizes); },
//                          [=](const auto&) { return JsonObject{{"local_size", sizes->local}}; });
//
// One record is sent at the start, and another at the end.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/ClientReports.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

// Called at the end, with the failure if there was one.
using FetchDetails = std::function<JsonObject(const std::exception_ptr& failure)>;

// Completes, or throws, as the fetch does.
Task<> ReportFetch(Ref<Container> services, std::string what, TelemetryType endType, std::function<Task<>()> fetch,
                   FetchDetails details = nullptr);

Ref<TelemetryEvent> LoginTiming(TelemetryType type, const std::string& eventType);         // a record about the login
void ReportSessionStep(Container& services, const std::string& step, TimeSpan sinceStart); // a step of signing in
Ref<TelemetryEvent> StartupTimeoutWarning(const std::string& step, int32_t milliseconds);

} // namespace Brackwen::Client
