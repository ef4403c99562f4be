#pragma once
// The time in the game of who plays without a server. It goes on by what has passed since he last played, whatever
// somebody sets the device's calendar to: what he waits for comes neither early nor twice, and nobody is locked out.
//
//     ContinueTime(clock, EpochOf(clock.Device), whereHeEnded, documents);        // before his session starts
//
// Only the calendar tells how long a device was off. It counts, but never leads back.
#include "session/offline/OfflineSharedDataProvider.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

// Names the moment since when the clock counts, if the next process counts from the same one; else it is empty.
std::string EpochOf(const IClock& device);

// A new player has no end yet: DateTime().
void ContinueTime(MonotonicUtcClock& clock, const std::string& epoch, DateTime end,
                  OfflineSharedDataProvider& documents);

} // namespace Brackwen::Client
