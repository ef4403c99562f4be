#pragma once
// Services that receive the client's performance data, errors and other events. Either may be absent from the
// container.
#include "content/Names.h"
#include "runtime/objects/Ref.h"
#include "runtime/time/DateTime.h"

#include <map>
#include <string>

namespace Qz::DeferredSim {
class TelemetryEvent;
}

namespace Brackwen::Client {

// Receives the client's telemetry: startup times, retention, performance and exceptions.
class IClientTelemetry {
public:
    using Fields = std::map<std::string, std::string>;

    virtual ~IClientTelemetry() = default;
    virtual void StartupTiming(const std::string& milestone, TimeSpan sinceStart) = 0;
    virtual void DailyRetention(int32_t daysSinceInstall) = 0;
    virtual void Performance(const std::string& location, const Fields& fields) = 0;
    virtual void ClientException(const std::string& message, const std::string& stackTrace, bool wasShown,
                                 const std::string& platform, const std::string& version,
                                 const std::string& occurredAt) = 0; // milliseconds since 1970; empty means now
    virtual void LogEvent(const Ref<TelemetryEvent>&) {}
    virtual bool IsNetworkGood() const = 0;
    virtual void Flush() = 0;
};

// Records the context for crash reports: named values and a log.
class ICrashReporter {
public:
    virtual ~ICrashReporter() = default;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void Log(const std::string& message) = 0;
};

} // namespace Brackwen::Client
