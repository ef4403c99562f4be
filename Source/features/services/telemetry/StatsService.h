#pragma once
// Sends telemetry records to the statistics service in batches, without blocking the game. Batches are dropped if they
// can't be delivered after several attempts.
//
//     const auto stats = New<StatsService>(StatsService::Settings::FromConfig(*config), clock, http);
//     stats->StartSession({{"install_id", id}});
//     stats->LogEvent({{"cat_01", "timing"}, {"json", "{…}"}});
//     stats->Update();                                                   // every frame
//
// Requests and responses are JSON:
//
//     POST session   {"install_id": "…", …}                  {"sid": "…", "country": "DE", "region": "BE", "address": "…"}
//     POST events    {"sid": "…", "events": [{…}, …]}        any body, with status 200
//
// If the response to "session" has the header "Accept-Encoding: gzip", events are sent compressed. This saves players
// 4 MB of mobile data per hour.
#include "content/Names.h"
#include "core/config/QzConfig.h"
#include "engine/device/Http.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/Clock.h"

#include <deque>

namespace Brackwen::Client {

class StatsService final : public Object {
public:
    struct Settings {
        std::string Url; // if empty, nothing is sent
        int32_t MaxQueuedStats = 100, BatchSize = 5, MaxRetryAttempts = 6, MaxConcurrentRetries = 20;
        TimeSpan MaxWait = TimeSpan::FromSeconds(5), FloorWait = TimeSpan::FromSeconds(1),
                 RetryWait = TimeSpan::FromSeconds(5), SessionTimeout = TimeSpan::FromSeconds(60);

        static Settings FromConfig(const Config::QzConfig& config); // reads the section "qzstats"
    };
    struct Session {
        std::string Id, Country, Region, Address; // all empty until the service has responded
        bool AcceptsGzip = false;
    };

    StatsService(Settings settings, Ref<IClock> clock, Ref<Engine::IQzHttpClient> http)
        : _settings(std::move(settings)), _clock(std::move(clock)), _http(std::move(http)) {}

    void StartSession(JsonObject identity);
    const Session& Current() const noexcept { return _session; }

    void LogEvent(const JsonObject& record);
    void Update();
    void Flush(); // uploads all queued records immediately
    bool IsNetworkGood() const noexcept { return _isNetworkGood; }

    std::function<void(const std::string&)> UploadFailed; // called with the reason when a batch is dropped

private:
    Task<> OpenSession();
    Task<> Upload(std::string batch);
    Task<Engine::QzHttpResponse> Post(const char* path, std::string content, TimeSpan timeout) const;
    void UploadBatch(size_t size);

    const Settings _settings;
    const Ref<IClock> _clock;
    const Ref<Engine::IQzHttpClient> _http;
    std::optional<JsonObject> _identity; // empty before StartSession
    Session _session;
    std::deque<JsonObject> _queue;
    TimeSpan _nextSession, _lastUpload;
    bool _isOpening = false, _isNetworkGood = false;
    int32_t _retryingBatches = 0;
};

} // namespace Brackwen::Client
