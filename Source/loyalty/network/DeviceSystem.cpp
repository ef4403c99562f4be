#include "loyalty/network/DeviceSystem.h"

#include "runtime/tasks/Delay.h"

namespace Orvenna {

Task<std::optional<LocationFix>> DeviceSystem::DeviceLocationAsync(bool allowCachedLocation, int32_t maxWait) {
    using Status = ILocationService::Status;
    if (!_location || !_location->IsEnabledByUser() || (_locationInfo && allowCachedLocation)) co_return _locationInfo;
    _location->Start();
    for (; _location->GetStatus() == Status::Initializing && maxWait >= 1; --maxWait)
        co_await Delay(_clock, TimeSpan::FromSeconds(1));
    // If the location service isn't ready in time, it keeps running so that it is ready for the next call.
    if (_location->GetStatus() == Status::Initializing || maxWait < 2) co_return _locationInfo;
    if (_location->GetStatus() == Status::Running) _locationInfo = _location->LastFix();
    _location->Stop();
    co_return _locationInfo;
}

} // namespace Orvenna
