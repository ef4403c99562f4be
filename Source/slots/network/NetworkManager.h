#pragma once
// Connects slot machines directly to a server. Intended for programs that run machines outside the game, such as
// developer tools.
//
//     const auto server = New<NetworkManager>(http, NetworkSettings{.Host = "slots.example.com"});
//     server->SetUserToken(token);
//     Routine PerformRequest(RequestData request, TextCallback success, TextCallback failure) override { // in the host
//         return server->PerformRequest(std::move(request), std::move(success), std::move(failure));
//     }
//     co_await server->GetBalance([&](const Balances& balances) { … });
//
// Requests are tried up to three times, with a new login before each retry. No program uses this header yet.
#include "engine/device/Http.h"
#include "slots/game/IGameApiContract.h"
#include "slots/model/CommonModel.h"

namespace ZodaDerira2 {

struct NetworkSettings {
    std::string Host;
    std::string DeviceId = "IbmfPbstvsMlSdgqDqwm3";
};

class NetworkManager final : public Object {
public:
    NetworkManager(Ref<IQzHttpClient> http, const NetworkSettings& settings)
        : _http(std::move(http)), _rootUrl("https://" + settings.Host + "/zanbara-slots/api/"),
          _deviceId(settings.DeviceId) {}

    void SetUserToken(std::string token) { _userToken = std::move(token); }

    Routine PerformRequest(RequestData request, IGameApiContract::TextCallback success,
                           IGameApiContract::TextCallback failure);
    Routine GetBalance(std::function<void(const Balances&)> success); // `success` isn't called if the request fails
    Routine PutBalance(Balances balances);

private:
    QzHttpRequest RequestFor(const std::string& path, std::string content = {}) const;
    Routine Reauthenticate();
    Routine Send(QzHttpRequest request, std::shared_ptr<std::optional<std::string>> reply);

    Ref<IQzHttpClient> _http;
    const std::string _rootUrl, _deviceId;
    std::string _userToken, _accessToken;
};

} // namespace ZodaDerira2
