#pragma once
// Implemented by simulation objects that schedule timers. OnDueTimer() is called when a timer is due
// (Simulation::ScheduleTimer).
//
//     void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override {
//         if (dueTimer == _timerID) Ring();
//     }
//
// During OnDueTimer(), the simulation's time is the timer's due time, or later if the timer was scheduled for the past.
// If a handler throws, it isn't called again for that timer. An object that leaves its simulation must remove its
// timers (SimObject::OnSimChanged).
#include "simulation/SimTimerID.h"

namespace Qz::DeferredSim {

class Simulation;

// The time to which the simulation is being advanced. A client advances frame by frame, but the server advances from
// command to command. If a handler depends on the target, the server must repeat exactly the same advance. Time()
// therefore publishes a SimRequiresSyncEvent.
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
    // Returns whether the simulation must stop at this timer when it is advanced.
    virtual bool WouldStallSimUpdate(const SimTimerID& dueTimer) const { return false; }
};

} // namespace Qz::DeferredSim
