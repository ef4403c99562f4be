#pragma once
// SimTimers is the list of a simulation's timers. Simulation.h says how they are used.
//
// A timer is taken off the list before its owner is called, so that owners may schedule and remove timers in that call.
// If an owner throws, the exception is logged, its timer is gone, and the other timers go off. That way client and
// server reach the same state, whatever is wrong with one timer.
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

    // The timers in the order in which they are stored: the one that is due first comes first.
    std::vector<ScheduledSimTimer> InOrder() const { return {_timers.rbegin(), _timers.rend()}; }
    void Load(std::vector<ScheduledSimTimer> timers) { _timers.assign(timers.rbegin(), timers.rend()); }

    // Calls the owners of all timers that are due, including those that are scheduled in these calls.
    void FireDue(Simulation& sim, SimTime now, SimTime targetTime);
    std::optional<SimTime> NextBefore(SimTime time) const;  // when the next timer is due, if that is earlier
    std::optional<SimTime> StallBefore(SimTime time) const; // when the next stalling timer is due, if that is earlier

private:
    std::vector<ScheduledSimTimer> _timers; // the one that is due first comes last
    std::optional<SimTimerID> _running;     // the timer whose owner is being called
};

} // namespace Qz::DeferredSim
