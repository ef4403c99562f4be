#pragma once
// An object of a simulation that is called when a timer is due (Simulation::ScheduleTimer).
//
//     void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override {
//         if (dueTimer == _timerID) Ring();
//     }
//
// Time stands at the timer's moment, or later if it was scheduled for a moment that had passed. A handler that raises
// loses the timer. An object that leaves its simulation takes its timers away (SimObject::OnSimChanged).
#include "simulation/SimTimerID.h"

namespace Qz::DeferredSim {

class Simulation;

// Where the simulation is being advanced to. A client goes by frames and the server from command to command, so
// whoever looks at it makes the server repeat this very advance: the simulation publishes SimRequiresSyncEvent.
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
    // Whether the simulation can't be advanced beyond this timer in one go.
    virtual bool WouldStallSimUpdate(const SimTimerID& dueTimer) const { return false; }
};

} // namespace Qz::DeferredSim
