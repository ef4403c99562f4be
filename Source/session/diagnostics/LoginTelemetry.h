#pragma once
// Telemetry about the data that is fetched during login. It shows how long players wait.
//
//     co_await ReportFetch(services, "protodata", TelemetryType::FetchProtodataLoginTimingEnd,
//                          [=] { return LoadContent(sizes); },
//                          [=](const auto&) { return JsonObject{{"local_size", sizes->local}}; });
//
// ReportFetch() sends one record when the fetch starts, and another when it ends.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/ClientReports.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

// Returns details for the second record. `failure` is null if the fetch has succeeded.
using FetchDetails = std::function<JsonObject(const std::exception_ptr& failure)>;

// The returned task succeeds or fails as the fetch does.
Task<> ReportFetch(Ref<Container> services, std::string resource, TelemetryType endType, std::function<Task<>()> fetch,
                   FetchDetails details = nullptr);

Ref<TelemetryEvent> LoginTiming(TelemetryType type, const std::string& eventType);         // a record about the login
void ReportSessionStep(Container& services, const std::string& step, TimeSpan sinceStart); // a finished login step
Ref<TelemetryEvent> StartupTimeoutWarning(const std::string& step, int32_t milliseconds);

} // namespace Brackwen::Client
