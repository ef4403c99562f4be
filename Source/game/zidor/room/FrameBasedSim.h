#pragma once
// The base of the two simulations that a round of bingo is played with: the room, and each player's own. A stopwatch
// drives their time, which is counted in frames. A frame is one tick of a TimeSpan.
//
//     SimTime due = sim->Now() + sim->GetFrameTimeSpan(TimeSpan::FromSeconds(2));
//     sim->CoordinateTime(hostNow);                            // as the room's host has it
//     co_await sim->WaitTill(clock, due);
#include "game/BrackwenSimulation.h"
#include "game/zidor/Names.h"
#include "runtime/tasks/Task.h"
#include "simulation/time/ElapsedTimeSimTimePolicy.h"

namespace Vintrel::Sim::ZidorSim {

class FrameBasedSim : public BrackwenSimulation {
public:
    static void Describe(DescriptionOf<FrameBasedSim>& type);

    // Sets the current time. It continues from there.
    void CoordinateTime(SimTime time) { _policy->SetCurrentTime(*SimTimeData(), time); }

    // Convert between frames and time on the stopwatch. Parts of a frame are dropped.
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

    // Wait by `clock`, not by the simulation's time, which may stand still in the meantime.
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
