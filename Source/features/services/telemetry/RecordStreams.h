#pragma once
// Sends telemetry records to the publisher's streams. Each record is sent to all streams that the content lists, or to
// those in the configuration if the content lists none. All copies of a record have the same "bi_event_id".
//
//     OrvennaTelemetryStreamDispatcher streams(*config, content, debug);
//     streams.Add("firehose", New<HttpRecordStream>(http, url, headers));
//     streams.SendTelemetryEvent(*event, now);
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "core/config/QzConfig.h"
#include "engine/device/Http.h"
#include "simulation/telemetry/TelemetryEvent.h"

namespace Brackwen::Client {

class IRecordStream {
public:
    virtual ~IRecordStream() = default;
    virtual Task<> Put(std::string records) = 0; // `records` has one line of JSON per record
};

// Sends all lines in one POST request. The headers come from the configuration: "Identity-Pool" identifies the game as
// the sender, and "Partition-Key" selects a partition of the stream if there are several.
class HttpRecordStream final : public Object, public IRecordStream {
public:
    HttpRecordStream(Ref<Engine::IQzHttpClient> http, std::string url, Engine::HttpHeaders headers)
        : _http(std::move(http)), _url(std::move(url)), _headers(std::move(headers)) {}
    Task<> Put(std::string records) override;

private:
    const Ref<Engine::IQzHttpClient> _http;
    const std::string _url;
    const Engine::HttpHeaders _headers;
};

// Sends one batch at a time. Records that arrive during an upload are queued, and sent together with the first record
// that arrives after it. A batch that can't be delivered is dropped.
class OrvennaTelemetrySender final : public Object {
public:
    static constexpr int32_t RESTART_LIMIT = 6;
    using DebugLog = std::function<void(const std::string& message)>;

    OrvennaTelemetrySender(std::string name, Ref<IRecordStream> stream, DebugLog debug)
        : _name(std::move(name)), _stream(std::move(stream)), _debug(std::move(debug)) {}
    void Transmit(const JsonObject& record);

private:
    Task<> PutRecords(std::string records, int32_t count);

    const std::string _name;
    const Ref<IRecordStream> _stream;
    const DebugLog _debug;
    std::vector<JsonObject> _queue;
    bool _isTransmitting = false;
    int32_t _restarts = 1; // retries of the current batch; the first batch has one retry fewer
};

class OrvennaTelemetryStreamDispatcher final : public Object {
public:
    OrvennaTelemetryStreamDispatcher(const Config::QzConfig& config, Ref<IProtoResolver> content,
                                     OrvennaTelemetrySender::DebugLog debug);

    void Add(const std::string& endPoint, const Ref<IRecordStream>& stream);
    void SendTelemetryEvent(const TelemetryEvent& event, DateTime when) const;

private:
    std::vector<std::string> EndPointNames() const;

    const Ref<IProtoResolver> _content;
    const OrvennaTelemetrySender::DebugLog _debug;
    const std::vector<std::string> _configEndPointNames;
    Dictionary<std::string, Ref<OrvennaTelemetrySender>> _senders;
};

} // namespace Brackwen::Client
