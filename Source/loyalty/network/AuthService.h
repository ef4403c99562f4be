#pragma once
// Gives a device access to the loyalty service: it registers once, and then requests a token.
//
//     const UniResponse<AuthInfoResponse> answer = co_await AuthService(network).Authenticate();
//     const UniResponse<UserDevice> device = co_await UserService(network).PostDevice(*request);
#include "loyalty/network/NetworkController.h"

namespace Orvenna {

class AuthInfoResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<AuthInfoResponse>& type);
    // The device must be registered if either of these two is set.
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

    // Authenticates the player or device in the request's "Authorization" header.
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
