#pragma once
// How a device gets to speak with the loyalty service: it registers once, and then asks for a token.
//
//     const UniResponse<AuthInfoResponse> answer = co_await AuthService(network).Authenticate();
//     const UniResponse<UserDevice> device = co_await UserService(network).PostDevice(*request);
#include "loyalty/network/NetworkController.h"

namespace Orvenna {

class AuthInfoResponse : public ResponseModel {
public:
    static void Describe(DescriptionOf<AuthInfoResponse>& type);
    bool ShouldCreateNewAccount = false; // either way the device is to be registered
    bool SendDeviceInfo = false;         //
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

    // Whoever the request's "Authorization" names.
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
