#pragma once
// Records of what the login fetches, for those who look at how long players wait.
//
//     co_await ReportFetch(services, "protodata", TelemetryType::FetchProtodataLoginTimingEnd, LoadContent(sizes),
//                          [sizes] { return JsonObject{{"local_size", sizes->local}}; });
//
// One tells that it began, another how it ended.
#include "core/injection/Container.h"
#include "runtime/tasks/Task.h"
#include "screens/ShellServices.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Client {

// The details are asked for at the end, with the failure if there was one.
using FetchDetails = std::function<JsonObject(const std::exception_ptr& failure)>;

// Ends as the fetch does.
Task<> ReportFetch(Ref<Container> services, std::string what, TelemetryType endType, Task<> fetch,
                   FetchDetails details = nullptr);

Ref<TelemetryEvent> LoginTiming(TelemetryType type, const std::string& eventType);         // one such record
void ReportSessionStep(Container& services, const std::string& step, TimeSpan sinceStart); // of signing in
Ref<TelemetryEvent> StartupTimeoutWarning(const std::string& step, int32_t milliseconds);

} // namespace Brackwen::Client
