#pragma once
// The game's time in offline play. It advances by the time that has passed since the player last played, whatever the
// device's calendar was set to. So nothing that the player waits for comes early, or twice, and nobody is locked out.
//
//     ContinueTime(clock, EpochOf(clock.Device), lastTime, documents);            // before the session starts
//
// Only the calendar tells how long a device was off. It is used then, but time never runs back.
#include "session/offline/OfflineSharedDataProvider.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

// Identifies the moment from which the clock counts, if the next process counts from the same one. Otherwise it is
// empty.
std::string EpochOf(const IClock& device);

// For a new player, `end` is DateTime().
void ContinueTime(MonotonicUtcClock& clock, const std::string& epoch, DateTime end,
                  OfflineSharedDataProvider& documents);

} // namespace Brackwen::Client
