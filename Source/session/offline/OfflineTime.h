#pragma once
// The game's time in offline play. It advances by the time that has passed since the player last played, whatever the
// device's calendar was set to. So changing the calendar gives players nothing early, or twice, and never keeps them
// from playing.
//
//     ContinueTime(clock, EpochOf(clock.Device), lastTime, documents);            // before the session starts
//
// After a restart of the device, the time is read from its calendar, because nothing else tells how long the device was
// off. But the game's time never runs back.
#include "session/offline/OfflineSharedDataProvider.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

// Identifies the device's latest boot. A SystemClock counts the elapsed time from that boot, in every process. Returns
// an empty string for other clocks.
std::string EpochOf(const IClock& device);

// `end` is the time up to which the player's stored state has advanced, or DateTime() for a new player.
void ContinueTime(MonotonicUtcClock& clock, const std::string& epoch, DateTime end,
                  OfflineSharedDataProvider& documents);

} // namespace Brackwen::Client
