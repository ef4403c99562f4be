#pragma once
// Identifies this device to the loyalty service. Contains the device's password and the headers that describe the
// device in every request.
#include "loyalty/network/Settings.h"

namespace Orvenna {

enum class PlatformType : int32_t { Unknown, Android, Ios, Engine, WindowsPhone, WebGL, WebPlayer, FacebookDesktop };
void Describe(DescriptionOf<PlatformType>& type);

enum class StoreType : int32_t { Unknown, Amazon, Apple, GooglePlay, Facebook, None };
void Describe(DescriptionOf<StoreType>& type);

class DeviceProfile {
public:
    DeviceProfile(StoreHost host, PlatformType platform, StoreType store);

    const std::string& DeviceId() const noexcept { return _host.deviceId; }
    const std::string& DeviceAdId() const noexcept { return _host.device->AdvertisingId; }

    // Returns the password that the service issued when the device was registered, or an empty string before that.
    std::string DevicePassword() const;
    void SetDevicePassword(const std::string& password) const;

    void AddDeviceProfileHeaders(HttpHeaders& headers) const; // doesn't overwrite existing headers

    Task<std::optional<LocationFix>> DeviceLocation() const { return _host.device->DeviceLocationAsync(true, 15); }

private:
    const StoreHost _host;
    const PlatformType _platform;
    const StoreType _store;
};

} // namespace Orvenna
