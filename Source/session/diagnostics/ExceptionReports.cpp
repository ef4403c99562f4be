#include "session/diagnostics/ExceptionReports.h"

#include "core/logging/QzLogger.h"
#include "core/time/TimeUtils.h"

namespace Brackwen::Client {

static constexpr const char* cHistoryKey = "ClientExceptionPersistenceBuffer";
static constexpr size_t cMaxStored = 11;

static JsonObject ParseHistory(const std::string& text) {
    try {
        if (!text.empty()) return JsonValue::Parse(text).As<JsonObject>();
    } catch (const Exception&) { // an unreadable history counts as empty
    }
    return {};
}

ExceptionReports::ExceptionReports(Container& services)
    : _clock(services.Resolve<IClock>()), _preferences(services.Resolve<Preferences>()),
      _sessions(services.TryResolve<MetaSessionProvider>()), _telemetry(services.TryResolve<IClientTelemetry>()),
      _platform(services.Resolve<QzConfig>()->GetValue<std::string>("appPlatform")),
      _version(services.Resolve<QzConfig>()->GetValue<std::string>("bundleVersion")),
      _history(ParseHistory(_preferences->GetText(cHistoryKey))) {}

void ExceptionReports::Report(const std::string& message, const std::string& stackTrace, bool wasShown) {
    try {
        const Ref<IMetaServerSession> session = _sessions ? _sessions->Session() : nullptr;
        if (!session) return ReportEarly(message, stackTrace, wasShown);
        if (!session->ShouldSendException(stackTrace)) return;
        const std::string id = Store(message, stackTrace, wasShown);
        ++_inTransit;
        session->SendClientException(message, stackTrace, wasShown, [self = WeakTo(this), id](bool wasSent) {
            if (const Ref<ExceptionReports> reports = self.Lock()) reports->OnAnswer(id, wasSent);
        });
    } catch (const std::exception& failure) { // caught here, because otherwise this failure would be reported as well
        QzLogger::LogError("ExceptionManager", "Failed to send client exception: {0}", failure.what());
    }
}

void ExceptionReports::ReportEarly(const std::string& message, const std::string& stackTrace, bool wasShown) {
    if (!_sentEarly.Add(stackTrace)) return;
    if (_telemetry) _telemetry->ClientException(message, stackTrace, wasShown, _platform, _version, "");
    _pending.push_back({message, stackTrace, wasShown});
}

void ExceptionReports::SendPending() {
    for (const Pending& each : std::exchange(_pending, {})) Report(each.message, each.stackTrace, each.wasShown);
}

// Returns an empty id if too many reports are stored already.
std::string ExceptionReports::Store(const std::string& message, const std::string& stackTrace, bool wasShown) {
    if (_history.Count() >= cMaxStored) return {};
    auto time = static_cast<int64_t>((_clock->UtcNow() - DateTime::UnixEpoch).TotalMilliseconds());
    while (_history.Contains(TextOf(time))) ++time; // ids are unique, even within a millisecond
    const std::string id = TextOf(time);
    _history.Set(id, JsonValue(JsonArray{message, stackTrace, wasShown, _platform, _version, id}).ToJson());
    SaveHistory();
    return id;
}

void ExceptionReports::OnAnswer(const std::string& id, bool wasSent) {
    --_inTransit;
    if (wasSent && _history.Remove(id)) SaveHistory();
}

void ExceptionReports::SaveHistory() {
    _preferences->SetText(cHistoryKey, _history.IsEmpty() ? "" : JsonValue(_history).ToJson());
}

void ExceptionReports::Resend() {
    if (_inTransit > 0 || _history.IsEmpty() || !_telemetry || _clock->Elapsed() < _nextRetry) return;
    const bool isNetworkGood = _telemetry->IsNetworkGood();
    _nextRetry = _clock->Elapsed() + TimeSpan::FromSeconds(isNetworkGood ? 60 : 20);
    if (!isNetworkGood) return;
    const JsonObject unconfirmed = std::exchange(_history, {});
    SaveHistory();
    for (const auto& [id, text] : unconfirmed) {
        try {
            const JsonValue report = JsonValue::Parse(text.As<std::string>());
            const auto part = [&](size_t index) { return report.As<JsonArray>()[index].As<std::string>(); };
            _telemetry->ClientException(part(0), part(1), report.As<JsonArray>()[2].As<bool>(), part(3), part(4),
                                        part(5));
        } catch (const std::exception&) { // another version of the game may have used a different format
        }
    }
    _telemetry->Flush();
}

} // namespace Brackwen::Client
