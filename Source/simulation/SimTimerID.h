#pragma once
// Identifies a scheduled timer. Timers fire in the order of their ids: by due time, then by owner, then in the order in
// which they were scheduled.
//
//     _timerID = Sim()->ScheduleTimer(Sim()->Now() + cooldown, RefTo(this));
//     SimTimeSpan left = _timerID->Remaining(Sim()->Now());
#include "simulation/time/SimTime.h"

namespace Qz::DeferredSim {

struct SimTimerID {
    uint32_t HandlerID = 0; // the number of the owner's SimInstanceID
    uint32_t TimerID = 0;   // distinguishes the owner's timers that have the same due time
    SimTime DueTime;

    SimTimeSpan Remaining(SimTime now) const { return (DueTime - now).ClampAboveZero(); }

    bool operator==(const SimTimerID&) const = default;
    friend std::strong_ordering operator<=>(const SimTimerID& a, const SimTimerID& b) {
        if (const auto order = a.DueTime <=> b.DueTime; order != 0) return order;
        if (const auto order = a.HandlerID <=> b.HandlerID; order != 0) return order;
        return a.TimerID <=> b.TimerID;
    }
    int32_t GetHashCode() const;
    std::string ToString() const;
    static void Describe(DescriptionOf<SimTimerID>& type);
};

} // namespace Qz::DeferredSim
