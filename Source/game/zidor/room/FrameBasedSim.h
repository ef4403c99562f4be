#pragma once
// The base class of the two kinds of simulations in a round of bingo: the room, and each player's own simulation. A
// stopwatch drives their time. Time is counted in frames, and a frame is one tick of a TimeSpan.
//
//     SimTime due = sim->Now() + sim->GetFrameTimeSpan(TimeSpan::FromSeconds(2));
//     sim->CoordinateTime(hostNow);                            // continues from the host's time
//     co_await sim->WaitTill(clock, due);
#include "game/BrackwenSimulation.h"
#include "game/zidor/Names.h"
#include "runtime/tasks/Task.h"
#include "simulation/time/ElapsedTimeSimTimePolicy.h"

namespace Vintrel::Sim::ZidorSim {

class FrameBasedSim : public BrackwenSimulation {
public:
    static void Describe(DescriptionOf<FrameBasedSim>& type);

    // Sets the current time. The stopwatch continues from this time.
    void CoordinateTime(SimTime time) { _policy->SetCurrentTime(*SimTimeData(), time); }

    // Convert between frames and time on the stopwatch. Fractions of a frame are dropped.
    SimTimeSpan GetFrameTimeSpan(TimeSpan span) const {
        return SimTimeSpan::FromFrames(span.ticks / _policy->TicksPerSimFrame());
    }
    TimeSpan GetElapsedTime(SimTimeSpan span) const { return _policy->GetElapsedTime(span); }
    TimeSpan GetElapsedTime(SimTime end, SimTime start = SimTime::Zero) const {
        return _policy->GetElapsedTime(end, start);
    }
    TimeSpan ElapsedTime() const { return GetElapsedTime(Now()); }
    TimeSpan UnquantizedElapsedTime() const { return _policy->GetUnquantizedElapsedTime(*SimTimeData()); }
    TimeSpan GetTimeToTarget(SimTime target) const { return GetElapsedTime(target, CommandTime()); }
    TimeSpan GetTargetElapsedTime(SimTime time) const { return _policy->GetTargetElapsedTime(*SimTimeData(), time); }
    SimTime GetSimTime(TimeSpan elapsed) const { return _policy->GetSimTime(*SimTimeData(), elapsed); }
    SimTimeSpan FixedUpdateInterval() const { return _policy->MinIntervalBetweenUpdates(); }

    // Wait according to `clock` rather than the simulation's time, because the simulation's time may stand still.
    Task<> WaitFor(IClock& clock, SimTimeSpan span) const;
    Task<> WaitTill(IClock& clock, SimTime time, TimeSpan minimum = {}) const;

protected:
    FrameBasedSim(SimID id, Ref<DirectEventDispatcher> dispatcher, Ref<IProtoResolver> resolver,
                  const Ref<ElapsedTimeSimTimePolicy>& policy)
        : BrackwenSimulation(std::move(id), std::move(dispatcher), std::move(resolver), policy), _policy(policy) {}

private:
    const Ref<ElapsedTimeSimTimePolicy> _policy;
};

} // namespace Vintrel::Sim::ZidorSim
