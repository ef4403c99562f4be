#pragma once
// An object of a simulation that schedules timers implements this interface, and is called when one of them is due
// (Simulation::ScheduleTimer).
//
//     void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override {
//         if (dueTimer == _timerID) Ring();
//     }
//
// When OnDueTimer is called, the simulation's time is that of the timer, or later if the timer was scheduled for the
// past. A handler that throws isn't called again for that timer. An object that leaves its simulation has to remove its
// timers (SimObject::OnSimChanged).
#include "simulation/SimTimerID.h"

namespace Qz::DeferredSim {

class Simulation;

// The target is the time to which the simulation is being advanced. A client advances by frames, and the server from
// command to command. So if a handler looks at the target, the server has to repeat this very advance: the simulation
// publishes SimRequiresSyncEvent.
class AdvanceTarget {
public:
    AdvanceTarget(Simulation& sim, SimTime time) : _sim(sim), _time(time) {}
    SimTime Time() const;

private:
    Simulation& _sim;
    SimTime _time;
};

class ISimTimerCallbackHandler {
public:
    virtual ~ISimTimerCallbackHandler() = default;
    virtual void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) = 0;
    // Says whether the simulation has to stop at this timer when it is advanced.
    virtual bool WouldStallSimUpdate(const SimTimerID& dueTimer) const { return false; }
};

} // namespace Qz::DeferredSim
