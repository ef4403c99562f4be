#include "loyalty/network/NetworkController.h"

#include "runtime/io/Base64.h"

namespace Orvenna {

NetworkController::NetworkController(OrvennaNetworkSettings settings, StoreHost host)
    : _settings(std::move(settings)), _http(host.http),
      _deviceProfile(std::move(host), PlatformType::Engine, StoreType::Apple) {}

Task<UniResponseData> NetworkController::QueueRequest(UniRequestData request) {
    if (_isDisposed) throw ObjectDisposedException("NetworkController");
    const Task<UniResponseData> answer = _queue.emplace_back(Queued{std::move(request), {}}).answer.GetTask();
    if (!_isSending) static_cast<void>(SendQueuedRequests());
    return answer;
}

Task<> NetworkController::SendQueuedRequests() {
    _isSending = true;
    while (!_queue.empty()) {
        const Queued next = std::move(_queue.front());
        _queue.pop_front();
        next.answer.SetResult(co_await Send(next.request));
    }
    _isSending = false;
}

void NetworkController::Dispose() {
    _isDisposed = true;
    for (const Queued& waiting : std::exchange(_queue, {})) waiting.answer.SetCancelled();
}

// Catches the exceptions that the HTTP client throws for every status code except 200. The loyalty service also reports
// success as 201, and its error responses may contain a message.
Task<UniResponseData> NetworkController::Send(UniRequestData request) const {
    QzHttpResponse answer;
    try {
        answer = co_await _http->StartRequest({.Url = UrlOf(request.Path),
                                               .Method = request.Method,
                                               .Content = request.JsonData,
                                               .Headers = HeadersOf(request)});
    } catch (const QzHttpException& e) {
        const bool wasBrokenOff = e.Response.ResponseCode == 200; // a complete response with status 200 doesn't throw
        if (!wasBrokenOff) answer = e.Response;
    }
    co_return UniResponseData{answer.ResponseCode, std::move(answer.Content)};
}

std::string NetworkController::UrlOf(const std::string& path) const {
    std::string url = _settings.serverPath + path;
    for (const auto& [name, value] : _settings.additionalParams)
        url += (url.find('?') != url.npos ? "&" : "?") + EscapeUrlPart(name) + "=" + EscapeUrlPart(value);
    return url;
}

HttpHeaders NetworkController::HeadersOf(const UniRequestData& request) const {
    HttpHeaders headers;
    headers["Content-Type"] = request.JsonData.empty() ? "" : "application/json"; // an empty header isn't sent
    headers["Accept-Type"] = "application/json";
    headers["X-HTTP-Method-Override"] = request.Method;
    _deviceProfile.AddDeviceProfileHeaders(headers);
    for (const auto& [name, value] : _settings.additionalHeaders)
        if (!name.empty() && !value.empty()) headers[name] = value;
    if (!_settings.apiKey.empty()) headers["x-api-key"] = _settings.apiKey;
    headers["Authorization"] = AuthorizationHeaderValue();
    return headers;
}

// Called when a request is sent rather than when it is queued, so that queued requests use the latest token.
std::string NetworkController::AuthorizationHeaderValue() const {
    const Ref<IAuthProvider> provider = _authProvider.Lock();
    if (provider && !provider->AccessToken.empty()) return "Token " + provider->AccessToken;
    const std::string device = "device-" + _deviceProfile.DeviceId() + ":" + _deviceProfile.DevicePassword();
    return "Basic " + EncodeBase64({reinterpret_cast<const uint8_t*>(device.data()), device.size()});
}

} // namespace Orvenna
