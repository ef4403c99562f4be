#pragma once
// The current memory usage, uptime and battery state.
//
//     const Vitals now = Vitals::Read();
//     if (now.FreeMemory < size) …
#include "runtime/time/TimeSpan.h"

#include <string>

namespace Qz::Engine {

struct Vitals {
    static Vitals Read();

    int64_t HeapUsed = 0, HeapReserved = 0; // bytes that the game has allocated, and bytes reserved by its allocator
    int64_t Memory = 0, FreeMemory = 0;     // bytes of physical memory: used by the game, and available
    TimeSpan Uptime;                        // since the device was started
    double BatteryLevel = -1;               // from 0 to 1; -1 if it isn't known
    std::string BatteryState = "Unknown";   // "Charging", "Discharging", "NotCharging", "Full"
};

} // namespace Qz::Engine
