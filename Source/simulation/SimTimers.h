#pragma once
// The list of a simulation's timers. Simulation.h describes how to use timers.
//
// A timer is removed from the list before its handler is called, so that handlers can schedule and remove timers. If a
// handler throws, the exception is logged, and the remaining timers still fire. This way, client and server reach the
// same state even if a timer fails.
#include "runtime/objects/Ref.h"
#include "simulation/ISimTimerCallbackHandler.h"

#include <optional>
#include <vector>

namespace Qz::DeferredSim {

struct ScheduledSimTimer {
    Ref<ISimTimerCallbackHandler> CallbackHandler;
    SimTimerID Timer;
    static void Describe(DescriptionOf<ScheduledSimTimer>& type);
};

class SimTimers {
public:
    SimTimerID Schedule(SimTime dueTime, const Ref<ISimTimerCallbackHandler>& callbackHandler);
    bool Remove(const SimTimerID& timer);
    void Clear() { _timers.clear(); }

    // Returns the timers in the order in which they are stored: the timer that is due first comes first.
    std::vector<ScheduledSimTimer> InOrder() const { return {_timers.rbegin(), _timers.rend()}; }
    void Load(std::vector<ScheduledSimTimer> timers) { _timers.assign(timers.rbegin(), timers.rend()); }

    // Calls the handlers of all due timers, including timers that these handlers schedule.
    void FireDue(Simulation& sim, SimTime now, SimTime targetTime);
    std::optional<SimTime> NextBefore(SimTime time) const;  // due time of the next timer, if before `time`
    std::optional<SimTime> StallBefore(SimTime time) const; // like NextBefore(), for timers that stall the simulation

private:
    std::vector<ScheduledSimTimer> _timers; // in reverse order: the timer that is due first comes last
    std::optional<SimTimerID> _running;     // the timer whose handler is being called
};

} // namespace Qz::DeferredSim
