#pragma once
// The connection to the loyalty service. It sends one request at a time, each with all headers that the service
// requires.
//
//     Ref<NetworkController> network = New<NetworkController>(settings, host);
//     const UniResponse<LoyaltyResponse> answer = co_await Perform<LoyaltyResponse>(network, "GET", "awards/loyalty");
//     if (answer.successful()) Show(answer.ParseResponse()->Loyalty);
//
// Neither an error from the service nor a missing answer throws. Nothing is sent twice.
#include "loyalty/network/DeviceProfile.h"
#include "loyalty/network/Records.h"

#include <deque>

namespace Orvenna {

// Holds the player's credentials.
class IAuthProvider : public Object {
public:
    std::string AccessToken; // empty while the player isn't signed in
    virtual Task<bool> ReAuthenticate() = 0;
};

struct UniRequestData {
    std::string Method;
    std::string Path; // below the service's root
    std::string JsonData = {};
};

struct UniResponseData {
    int64_t ResponseCode = 0; // 0 if there was no answer
    std::string ResponseJSON;
};

template<class T> struct UniResponse {
    UniResponseData responseData;

    int64_t responseCode() const noexcept { return responseData.ResponseCode; }
    bool successful() const noexcept { return responseCode() > 0 && responseCode() < 400; }
    Ref<T> ParseResponse() const { return ReadRecord<T>(responseData.ResponseJSON); } // null if it isn't a T
};

class NetworkController : public Object {
public:
    NetworkController(OrvennaNetworkSettings settings, StoreHost host);

    const Orvenna::DeviceProfile& DeviceProfile() const noexcept { return _deviceProfile; }
    void AssignAuthProvider(const Ref<IAuthProvider>& authProvider) { _authProvider = authProvider; }

    Task<UniResponseData> QueueRequest(UniRequestData request);
    void Dispose(); // cancels the requests that are still waiting

private:
    struct Queued {
        UniRequestData request;
        TaskCompletionSource<UniResponseData> answer;
    };
    Task<> Serve();
    Task<UniResponseData> Send(UniRequestData request) const;
    std::string UrlOf(const std::string& path) const;
    HttpHeaders HeadersOf(const UniRequestData& request) const;
    std::string AuthorizationHeaderValue() const;

    const OrvennaNetworkSettings _settings;
    const Ref<IQzHttpClient> _http;
    const Orvenna::DeviceProfile _deviceProfile;
    WeakRef<IAuthProvider> _authProvider;
    std::deque<Queued> _queue;
    bool _isServing = false, _isDisposed = false;
};

template<class T>
Task<UniResponse<T>> Perform(Ref<NetworkController> network, std::string method, std::string path,
                             std::string json = {}) {
    co_return UniResponse<T>{co_await network->QueueRequest({method, path, json})};
}

} // namespace Orvenna
