#include "loyalty/network/DeviceProfile.h"

#include "runtime/types/Describe.h"

namespace Orvenna {

QZ_ENUMERATION(PlatformType, Unknown, Android, Ios, Engine, WindowsPhone, WebGL, WebPlayer, FacebookDesktop)
QZ_ENUMERATION(StoreType, Unknown, Amazon, Apple, GooglePlay, Facebook, None)

static constexpr const char* cPasswordKey = "user_password";

DeviceProfile::DeviceProfile(StoreHost host, PlatformType platform, StoreType store)
    : _host(std::move(host)), _platform(platform), _store(store) {
    if (_host.clientVersion.empty()) throw ArgumentNullException("clientVersion");
    if (_host.deviceId.empty()) throw ArgumentNullException("deviceId");
}

// Moves the password from the preferences to the credentials. Older versions stored it in the preferences, where other
// users can read it.
std::string DeviceProfile::DevicePassword() const {
    if (!_host.credentials->Has(cPasswordKey) && _host.preferences->Has(cPasswordKey)) {
        SetDevicePassword(_host.preferences->GetText(cPasswordKey));
        _host.preferences->Delete(cPasswordKey);
    }
    return _host.credentials->GetText(cPasswordKey);
}

void DeviceProfile::SetDevicePassword(const std::string& password) const {
    _host.credentials->SetText(cPasswordKey, password);
    _host.credentials->Save(); // saved immediately, because the service sends the password only once
}

void DeviceProfile::AddDeviceProfileHeaders(HttpHeaders& headers) const {
    const bool isDesktop = _platform == PlatformType::WebGL || _platform == PlatformType::FacebookDesktop;
    const Device& device = _host.device->GetDevice();
    const std::pair<const char*, std::string> all[] = {
        {"X-Client-Version", _host.clientVersion},
        {"X-Device-ID", _host.deviceId},
        {"X-Device-Type", isDesktop           ? "Desktop"
                          : device.IsTablet() ? "Tablet"
                                              : "Phone"},
        {"X-Platform-Type", Format("{0}", _platform)},
        {"X-Store-Type", Format("{0}", _store)},
        {"X-Device-Ad-ID", DeviceAdId()},
        {"X-Operating-System-Name", device.System},
    };
    for (const auto& [name, value] : all)
        if (!value.empty() && !headers.Contains(name)) headers.Add(name, value);
}

} // namespace Orvenna
