#include "simulation/SimTimers.h"

#include "core/logging/QzLogger.h"
#include "serialization/Markup.h"
#include "simulation/Simulation.h"

#include <algorithm>

namespace Qz::DeferredSim {

void ScheduledSimTimer::Describe(DescriptionOf<ScheduledSimTimer>& type) {
    using Self = ScheduledSimTimer;
    type.Inside<Simulation>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, CallbackHandler, Timer)
}

SimTime AdvanceTarget::Time() const {
    _sim.Publish(SimRequiresSyncEvent());
    return _time;
}

static uint32_t HandlerIDOf(const Ref<ISimTimerCallbackHandler>& callbackHandler) {
    return callbackHandler.Cast<ISimInstance>()->InstanceID().RawEncodedID();
}

SimTimerID SimTimers::Schedule(SimTime dueTime, const Ref<ISimTimerCallbackHandler>& callbackHandler) {
    SimTimerID timer{HandlerIDOf(callbackHandler), 0, dueTime};
    const auto hasSameHandlerAndTime = [&](const SimTimerID& other) {
        return other.HandlerID == timer.HandlerID && other.DueTime == dueTime;
    };
    const auto at = std::ranges::partition_point(_timers, [&](const ScheduledSimTimer& other) {
        return !hasSameHandlerAndTime(other.Timer) && other.Timer > timer;
    });
    if (at != _timers.end() && hasSameHandlerAndTime(at->Timer))
        timer.TimerID = at->Timer.TimerID + 1;
    else if (_running && hasSameHandlerAndTime(*_running))
        timer.TimerID = _running->TimerID + 1;
    _timers.insert(at, {callbackHandler, timer});
    return timer;
}

bool SimTimers::Remove(const SimTimerID& timer) {
    const auto at =
        std::ranges::partition_point(_timers, [&](const ScheduledSimTimer& other) { return other.Timer > timer; });
    if (at == _timers.end() || at->Timer != timer) return false;
    // The handler's destructor may change the timers, so it must run after the removal.
    const Ref<ISimTimerCallbackHandler> removedHandler = std::move(at->CallbackHandler);
    _timers.erase(at);
    return true;
}

void SimTimers::FireDue(Simulation& sim, SimTime now, SimTime targetTime) {
    constexpr int32_t cMaxFired = 100'000;
    for (int32_t fired = 0; !_timers.empty() && _timers.back().Timer.DueTime <= now; ++fired) {
        const ScheduledSimTimer due = std::move(_timers.back());
        _timers.pop_back();
        _running = due.Timer;
        try {
            if (fired >= cMaxFired) throw InvalidOperationException("Timers are endlessly scheduled for the past.");
            due.CallbackHandler->OnDueTimer(due.Timer, AdvanceTarget(sim, targetTime));
        } catch (const std::exception&) {
            Core::QzLogger::LogError(Simulation::LogChannel, "A timer of {0} ({1}) failed: {2}",
                                     due.CallbackHandler.AsObject()->GetType(), due.Timer,
                                     MessageOf(std::current_exception()));
        }
    }
    _running.reset();
}

std::optional<SimTime> SimTimers::NextBefore(SimTime time) const {
    if (_timers.empty() || _timers.back().Timer.DueTime >= time) return {};
    return _timers.back().Timer.DueTime;
}

std::optional<SimTime> SimTimers::StallBefore(SimTime time) const {
    for (auto next = _timers.rbegin(); next != _timers.rend() && next->Timer.DueTime < time; ++next)
        if (next->CallbackHandler->WouldStallSimUpdate(next->Timer)) return next->Timer.DueTime;
    return {};
}

} // namespace Qz::DeferredSim
