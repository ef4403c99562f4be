#pragma once
// Requests for access to the loyalty service. A device registers once, and then requests an access token.
//
//     const UniResponse<AuthInfoResponse> answer = co_await AuthService(network).Authenticate();
//     const UniResponse<UserDevice> device = co_await UserService(network).PostDevice(*request);
#include "loyalty/network/NetworkController.h"

namespace Orvenna {

class AuthInfoResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<AuthInfoResponse>& type);
    // The device must be registered if either of the following fields is set.
    bool ShouldCreateNewAccount = false;
    bool SendDeviceInfo = false;
    std::string AccessToken;
};

class UserDeviceRequest : public Object {
public:
    static void Describe(DescriptionOf<UserDeviceRequest>& type);
    std::string DeviceAdId, DeviceId;
};

class UserDevice : public ResponseModel {
public:
    static void Describe(DescriptionOf<UserDevice>& type);
    std::string Password;
};

struct AuthService {
    Ref<NetworkController> networkController;

    // Authenticates the player or device that the request's "Authorization" header identifies.
    Task<UniResponse<AuthInfoResponse>> Authenticate() const {
        return Perform<AuthInfoResponse>(networkController, "GET", "authenticate");
    }
};

struct UserService {
    Ref<NetworkController> networkController;

    Task<UniResponse<UserDevice>> PostDevice(const UserDeviceRequest& device) const {
        return Perform<UserDevice>(networkController, "POST", "users/device", WriteRecord(device));
    }
};

} // namespace Orvenna
