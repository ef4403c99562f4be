#pragma once
// The publisher's streams of records. Each record goes to all streams that the content names, or else the
// configuration, with one number, by which the copies are recognised.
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
    virtual Task<> Put(std::string records) = 0; // a line of JSON each
};

// Sends all lines in one POST. The headers say what the stream has to know about the sender: "Identity-Pool", the
// anonymous one that the game belongs to, and "Partition-Key" if a stream has several parts.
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

// Sends one batch at a time. Records that come in the meantime are sent together with the first one that comes
// afterwards. A batch that can't be delivered is dropped.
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
    int32_t _restarts = 1; // restarts of the connection since the last batch went through: its first start counts, too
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
