#pragma once
// The game's time in offline play. It advances by the time that has really passed since the player last played, even if
// the device's date was changed. So players gain nothing by changing the date, and are never locked out because of it.
//
//     ContinueTime(clock, GetBootId(clock.Device), lastTime, documents);          // before the session starts
//
// After a reboot, the time is taken from the device's date, because nothing else shows how long the device was off. The
// game's time never goes backwards.
#include "session/offline/OfflineSharedDataProvider.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

// Returns an id of the device's latest boot, or an empty string if `device` isn't a SystemClock. The elapsed time of a
// SystemClock starts at boot, in every process.
std::string GetBootId(const IClock& device);

// `end` is the time up to which the player's stored state has advanced, or DateTime() for a new player.
void ContinueTime(MonotonicUtcClock& clock, const std::string& bootId, DateTime end,
                  OfflineSharedDataProvider& documents);

} // namespace Brackwen::Client
