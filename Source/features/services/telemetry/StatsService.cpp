#include "features/services/telemetry/StatsService.h"

#include "core/logging/QzLogger.h"
#include "runtime/io/Gzip.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"

#include <algorithm>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

StatsService::Settings StatsService::Settings::FromConfig(const Config::QzConfig& config) {
    const auto section = config.GetValueAsBuildConfig("qzstats");
    Settings settings;
    settings.Url = section->GetValue<std::string>("serverUrl");
    const auto read = [&](const char* key, int32_t& value, int32_t min) {
        value = std::max(section->GetValue<int32_t>(key, value), min);
    };
    const auto readSeconds = [&](const char* key, TimeSpan& value) {
        value = std::max(TimeSpan::FromSeconds(section->GetValue<double>(key, value.TotalSeconds())),
                         TimeSpan::FromMilliseconds(1));
    };
    read("maxQueuedStats", settings.MaxQueuedStats, 1);
    read("batchUploadsMaxSize", settings.BatchSize, 1);
    read("max_batch_retry_attempts", settings.MaxRetryAttempts, 0);
    read("max_concurrent_retries", settings.MaxConcurrentRetries, 0);
    readSeconds("batchStatUploadsMaxWaitTime", settings.MaxWait);
    readSeconds("batchStatUploadsFloorWaitTime", settings.FloorWait);
    readSeconds("retry_uploads_wait_time", settings.RetryWait);
    readSeconds("createSessionTimeOut", settings.SessionTimeout);
    return settings;
}

void StatsService::StartSession(JsonObject identity) {
    _identity = std::move(identity);
    _session = {};
    _nextSession = _clock->Elapsed();
}

Task<Engine::QzHttpResponse> StatsService::Post(const char* path, std::string content, TimeSpan timeout) const {
    Engine::HttpHeaders headers{{"Content-Type", "application/json"}};
    if (_session.AcceptsGzip) {
        const auto packed = CompressGzip({reinterpret_cast<const uint8_t*>(content.data()), content.size()});
        content.assign(packed.begin(), packed.end());
        headers["Content-Encoding"] = "gzip";
    }
    return _http->StartRequest({.Url = _settings.Url + path,
                                .Method = "POST",
                                .Content = std::move(content),
                                .Headers = std::move(headers),
                                .Timeout = timeout});
}

Task<> StatsService::OpenSession() {
    _isOpening = true;
    const auto answer = Post("/session", JsonValue(*_identity).ToJson(), _settings.SessionTimeout);
    co_await answer.End();
    _isOpening = false;
    _nextSession = _clock->Elapsed() + _settings.RetryWait;
    _isNetworkGood = answer.HasSucceeded();
    if (!_isNetworkGood) co_return QzLogger::LogWarning("QzStats", "No session: {0}", MessageOf(answer.Failure()));
    try {
        const JsonValue session = JsonValue::Parse(answer.Result().Content);
        const auto text = [&](const char* key) {
            const std::string* value = session[key].TryAs<std::string>();
            return value ? *value : "";
        };
        const std::string* const encodings = answer.Result().Headers.Find("accept-encoding");
        _session = {text("sid"), text("country"), text("region"), text("address"),
                    encodings && encodings->find("gzip") != encodings->npos};
    } catch (const Exception& failure) {
        QzLogger::LogWarning("QzStats", "No session: {0}", failure.Message());
    }
}

void StatsService::LogEvent(const JsonObject& record) {
    if (_identity && std::ssize(_queue) < _settings.MaxQueuedStats) _queue.push_back(record);
}

void StatsService::Update() {
    if (_settings.Url.empty() || !_identity) return;
    const TimeSpan now = _clock->Elapsed();
    if (_session.Id.empty()) {
        if (!_isOpening && now >= _nextSession) ForgetTask(OpenSession());
        return;
    }
    const TimeSpan waited = now - _lastUpload;
    const bool isDue = std::ssize(_queue) > _settings.BatchSize || waited > _settings.MaxWait;
    if (!_queue.empty() && waited > _settings.FloorWait && isDue) UploadBatch(_settings.BatchSize);
}

void StatsService::Flush() {
    if (!_session.Id.empty() && !_queue.empty()) UploadBatch(_queue.size());
}

void StatsService::UploadBatch(size_t size) {
    JsonArray events;
    for (; size > 0 && !_queue.empty(); --size) {
        events.Add(_queue.front());
        _queue.pop_front();
    }
    _lastUpload = _clock->Elapsed();
    ForgetTask(Upload(JsonValue(JsonObject{{"sid", _session.Id}, {"events", events}}).ToJson()));
}

Task<> StatsService::Upload(std::string batch) {
    for (int32_t retries = 0;; ++retries) {
        const auto answer = Post("/events", batch, TimeSpan::FromSeconds(30));
        co_await answer.End();
        if (retries > 0) --_retryingBatches;
        _isNetworkGood = answer.HasSucceeded();
        if (_isNetworkGood) co_return;
        const std::string why = answer.HasFailed() ? MessageOf(answer.Failure()) : "";
        if (retries == _settings.MaxRetryAttempts || _retryingBatches >= _settings.MaxConcurrentRetries) {
            if (UploadFailed && !why.empty()) UploadFailed(why);
            co_return;
        }
        ++_retryingBatches;
        co_await Delay(*_clock, _settings.RetryWait);
    }
}

} // namespace Brackwen::Client
