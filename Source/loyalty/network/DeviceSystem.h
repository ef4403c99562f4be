#pragma once
// Describes the device, and determines its location if the player allows it.
//
//     Ref<DeviceSystem> system = New<DeviceSystem>(Device::ThisOne(), clock, locationService); // or null
//     const std::optional<LocationFix> fix = co_await system->DeviceLocationAsync(true, 15);
#include "engine/device/Device.h"
#include "loyalty/Names.h"
#include "runtime/time/Clock.h"

namespace Orvenna {

struct LocationFix {
    float latitude = 0, longitude = 0, altitude = 0, horizontalAccuracy = 0;
    double timestamp = 0;
};

class ILocationService : public Object {
public:
    enum class Status : uint8_t { Stopped, Initializing, Running, Failed };
    virtual bool IsEnabledByUser() const = 0;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual Status GetStatus() const = 0;
    virtual LocationFix LastFix() const = 0;
};

class DeviceSystem : public Object {
public:
    DeviceSystem(Device device, IClock& clock, Ref<ILocationService> location = nullptr)
        : _device(std::move(device)), _clock(clock), _location(std::move(location)) {}

    const Device& GetDevice() const noexcept { return _device; }
    std::string AdvertisingId; // empty until the platform provides it

    // Returns the last known location immediately if there is one and `allowCachedLocation` is set. Otherwise,
    // determines the current location. If that takes longer than `maxWait` seconds, returns the last known location.
    Task<std::optional<LocationFix>> DeviceLocationAsync(bool allowCachedLocation, int32_t maxWait);

private:
    const Device _device;
    IClock& _clock;
    const Ref<ILocationService> _location;
    std::optional<LocationFix> _locationInfo;
};

} // namespace Orvenna
