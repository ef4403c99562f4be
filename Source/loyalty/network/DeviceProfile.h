#pragma once
// This device, as the loyalty service knows it: the headers that describe it in every request, and its password.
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

    // Issued by the service when the device was registered; empty until then.
    std::string DevicePassword() const;
    void SetDevicePassword(const std::string& password) const;

    void AddDeviceProfileHeaders(HttpHeaders& headers) const; // keeps headers that are already set

    Task<std::optional<LocationFix>> DeviceLocation() const { return _host.device->DeviceLocationAsync(true, 15); }

private:
    const StoreHost _host;
    const PlatformType _platform;
    const StoreType _store;
};

} // namespace Orvenna
