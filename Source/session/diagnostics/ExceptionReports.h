#pragma once
// Reports failures to the game's server, and stores each report until the server has confirmed it.
//
//     reports->Report(message, trace, wasShown);
//     reports->SendPending();               // once a session has started: sends earlier reports
//     reports->Resend();                    // every frame: resends unconfirmed reports with the telemetry
//
// Unconfirmed reports stay on the device until the game runs again.
#include "core/injection/Container.h"
#include "runtime/collections/HashSet.h"
#include "screens/ClientReports.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

class ExceptionReports final : public Object {
public:
    explicit ExceptionReports(Container& services);

    void Report(const std::string& message, const std::string& stackTrace, bool wasShown);
    void SendPending();
    void Resend();

private:
    struct Pending {
        std::string message, stackTrace;
        bool wasShown = false;
    };
    void ReportEarly(const std::string& message, const std::string& stackTrace, bool wasShown);
    std::string Store(const std::string& message, const std::string& stackTrace, bool wasShown);
    void OnAnswer(const std::string& id, bool wasSent);
    void SaveHistory();

    const Ref<IClock> _clock;
    const Ref<Preferences> _preferences;
    const Ref<MetaSessionProvider> _sessions; // may be null
    const Ref<IClientTelemetry> _telemetry;   // may be null
    const std::string _platform, _version;

    std::vector<Pending> _pending; // reports from before the session started
    HashSet<std::string> _sentEarly;
    JsonObject _history; // unconfirmed reports, keyed by their time in milliseconds since 1970
    int32_t _inTransit = 0;
    TimeSpan _nextRetry = TimeSpan::MinValue; // in terms of IClock::Elapsed()
};

} // namespace Brackwen::Client
