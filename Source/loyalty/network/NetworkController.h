#pragma once
// The connection to the loyalty service. Sends requests one at a time, each with all headers that the service requires.
//
//     Ref<NetworkController> network = New<NetworkController>(settings, host);
//     const UniResponse<LoyaltyResponse> answer = co_await Perform<LoyaltyResponse>(network, "GET", "awards/loyalty");
//     if (answer.successful()) Show(answer.ParseResponse()->Loyalty);
//
// Error responses and missing responses don't throw. Failed requests aren't retried.
#include "loyalty/network/DeviceProfile.h"
#include "loyalty/network/Records.h"

#include <deque>

namespace Orvenna {

// Holds the player's credentials.
class IAuthProvider : public Object {
public:
    std::string AccessToken; // empty if the player isn't signed in
    virtual Task<bool> ReAuthenticate() = 0;
};

struct UniRequestData {
    std::string Method;
    std::string Path; // relative to the service's base URL
    std::string JsonData = {};
};

struct UniResponseData {
    int64_t ResponseCode = 0; // HTTP status code, or 0 if there was no response
    std::string ResponseJSON;
};

template<class T> struct UniResponse {
    UniResponseData responseData;

    int64_t responseCode() const noexcept { return responseData.ResponseCode; }
    bool successful() const noexcept { return responseCode() > 0 && responseCode() < 400; }
    Ref<T> ParseResponse() const { return ReadRecord<T>(responseData.ResponseJSON); } // null if the JSON isn't a T
};

class NetworkController : public Object {
public:
    NetworkController(OrvennaNetworkSettings settings, StoreHost host);

    const Orvenna::DeviceProfile& DeviceProfile() const noexcept { return _deviceProfile; }
    void AssignAuthProvider(const Ref<IAuthProvider>& authProvider) { _authProvider = authProvider; }

    Task<UniResponseData> QueueRequest(UniRequestData request);
    void Dispose(); // cancels all queued requests

private:
    struct Queued {
        UniRequestData request;
        TaskCompletionSource<UniResponseData> answer;
    };
    Task<> SendQueuedRequests();
    Task<UniResponseData> Send(UniRequestData request) const;
    std::string UrlOf(const std::string& path) const;
    HttpHeaders HeadersOf(const UniRequestData& request) const;
    std::string AuthorizationHeaderValue() const;

    const OrvennaNetworkSettings _settings;
    const Ref<IQzHttpClient> _http;
    const Orvenna::DeviceProfile _deviceProfile;
    WeakRef<IAuthProvider> _authProvider;
    std::deque<Queued> _queue;
    bool _isSending = false, _isDisposed = false;
};

template<class T>
Task<UniResponse<T>> Perform(Ref<NetworkController> network, std::string method, std::string path,
                             std::string json = {}) {
    co_return UniResponse<T>{co_await network->QueueRequest({method, path, json})};
}

} // namespace Orvenna
