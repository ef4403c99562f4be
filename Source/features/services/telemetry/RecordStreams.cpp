#include "features/services/telemetry/RecordStreams.h"

#include "game/HardCodedProtoIDs.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/ProtoTelemetry.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

Task<> HttpRecordStream::Put(std::string records) {
    co_await _http->StartRequest({.Url = _url, .Method = "POST", .Content = std::move(records), .Headers = _headers});
}

void OrvennaTelemetrySender::Transmit(const JsonObject& record) {
    _queue.push_back(record);
    if (std::exchange(_isTransmitting, true)) return;
    std::string lines;
    for (const JsonObject& each : _queue) lines += JsonValue(each).ToJson() + "\n";
    const auto count = static_cast<int32_t>(_queue.size());
    _queue.clear();
    DeferredClient::ForgetTask(PutRecords(std::move(lines), count));
}

Task<> OrvennaTelemetrySender::PutRecords(std::string records, int32_t count) {
    for (bool isRetry = false;; isRetry = true) {
        const Task<> put = _stream->Put(records);
        co_await put.End();
        if (put.HasSucceeded()) {
            if (isRetry)
                _debug(
                    Format("=== Veskaro - LogRetrySuccessException: Stream: {0} retry success request after {1} time",
                           _name, _restarts));
            break;
        }
        const char* const message =
            _restarts < RESTART_LIMIT
                ? "=== Veskaro - LogSendFailException: Stream: {0} failed to send request retryCount {1} recordCount "
                  "{2} EX: {3} time"
                : "=== Veskaro - LOGRETRYFAILException: Stream: {0} tried fail to send request retryCount {1} "
                  "recordCount {2} EX: {3} time";
        _debug(Format(message, _name, _restarts, count, put.HasFailed() ? MessageOf(put.Failure()) : "cancelled"));
        if (_restarts < RESTART_LIMIT && put.HasFailed()) {
            ++_restarts;
            continue;
        }
        _debug(Format(
            "=== Veskaro - LogHardFailed: Stream: {0} Hard fail {1} to send request retryCount {2} recordCount {3}",
            _name, true, _restarts, count));
        break;
    }
    _restarts = 0;
    _isTransmitting = false;
}

OrvennaTelemetryStreamDispatcher::OrvennaTelemetryStreamDispatcher(const Config::QzConfig& config,
                                                                   Ref<IProtoResolver> content,
                                                                   OrvennaTelemetrySender::DebugLog debug)
    : _content(std::move(content)), _debug(std::move(debug)),
      _configEndPointNames(
          config.GetValueAsList<std::string>("orvenna.endpoint_names").value_or(std::vector<std::string>())) {}

void OrvennaTelemetryStreamDispatcher::Add(const std::string& endPoint, const Ref<IRecordStream>& stream) {
    _senders.Add(endPoint, New<OrvennaTelemetrySender>(endPoint, stream, _debug));
}

std::vector<std::string> OrvennaTelemetryStreamDispatcher::EndPointNames() const {
    const auto telemetry = _content->GetOrDefaultByID<ProtoTelemetry>(HardCodedProtoIDs::Telemetry);
    if (!telemetry || telemetry->AvailableWyEndPoints.empty()) return _configEndPointNames;
    return {telemetry->AvailableWyEndPoints.begin(), telemetry->AvailableWyEndPoints.end()};
}

void OrvennaTelemetryStreamDispatcher::SendTelemetryEvent(const TelemetryEvent& event, DateTime when) const {
    JsonObject record = event.Categories;
    record.Set("evtdetails", event.AdditionalDetails);
    record.Set("ts", static_cast<int64_t>((when - DateTime::UnixEpoch).TotalMilliseconds()));
    record.Set("bi_event_id", Sim::BrackwenTelemetry::NewEventID());
    record.Set("bi_event_source", "client");
    for (const std::string& name : EndPointNames())
        if (const Ref<OrvennaTelemetrySender>* sender = _senders.Find(name)) (*sender)->Transmit(record);
}

} // namespace Brackwen::Client
