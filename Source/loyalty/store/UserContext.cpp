#include "loyalty/store/UserContext.h"

namespace Orvenna {

// Replaces the access token if authentication fails, unless the reason is that the device isn't registered.
static constexpr const char* cNoToken = "NONE";

AwardsUserContext::AwardsUserContext(Ref<NetworkController> network) : Network(std::move(network)), Auth{Network} {
    Network->AssignAuthProvider(RefTo(this));
}

Task<bool> AwardsUserContext::Init(std::string accessToken, bool attemptAuth, bool shouldRetry,
                                   AwardsService::LoyaltyFunc loyaltyFunc) {
    Awards.emplace(Network, loyaltyFunc);
    Loyalty.reset();
    if (!accessToken.empty()) AccessToken = accessToken;
    if (!accessToken.empty() || !attemptAuth) co_return true;

    const UniResponse<AuthInfoResponse> response = co_await Auth.Authenticate();
    const Ref<AuthInfoResponse> answer = response.ParseResponse();
    const bool wantsDevice = answer && (answer->SendDeviceInfo || answer->ShouldCreateNewAccount);
    if (response.responseCode() != 401 && !wantsDevice) {
        AccessToken = answer && response.successful() ? answer->AccessToken : cNoToken;
        co_return true;
    }
    if (!shouldRetry) {
        AccessToken = answer ? answer->AccessToken : "";
        co_return false;
    }
    if (!co_await RegisterDevice()) co_return false;
    co_return co_await Init("", attemptAuth, false, loyaltyFunc);
}

Task<bool> AwardsUserContext::RegisterDevice() const {
    const DeviceProfile& profile = Network->DeviceProfile();
    const Ref<UserDeviceRequest> request = New<UserDeviceRequest>();
    request->DeviceId = profile.DeviceId();
    request->DeviceAdId = profile.DeviceAdId();
    const Ref<UserDevice> device = (co_await UserService{Network}.PostDevice(*request)).ParseResponse();
    if (!device || device->Password.empty()) co_return false;
    profile.SetDevicePassword(device->Password);
    co_return true;
}

Task<bool> AwardsUserContext::ReAuthenticate() {
    const UniResponse<AuthInfoResponse> response = co_await Auth.Authenticate();
    const Ref<AuthInfoResponse> answer = response.ParseResponse();
    if (!answer || !response.successful()) {
        QzLogger::LogError("Loyalty", "Failed to Authenticate Player");
        co_return false;
    }
    AccessToken = answer->AccessToken;
    co_return true;
}

} // namespace Orvenna
