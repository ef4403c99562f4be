#pragma once
// Clocks that only run when they are advanced explicitly.
//
//     ManualClock clock(DateTime({2021, 3, 4}, DateTimeKind::Utc));
//     clock.Advance(TimeSpan::FromMinutes(3));       // three minutes pass immediately
//
//     ScaledClock gameTime(systemClock);             // the engine's time, advanced once per frame
//     gameTime.TimeScale = 0.5f;
//     gameTime.AdvanceScaled(frameDelta);
//
// Timers run inside Advance, in chronological order. During a timer's call, the clock shows the time at which that
// timer was due.
#include "runtime/time/Clock.h"
#include "runtime/time/TimerQueue.h"

#include <atomic>

namespace Qz {

class ManualClock : public IClock {
public:
    explicit ManualClock(DateTime utcStart = DateTime::UnixEpoch) : _utcStart(utcStart.WithKind(DateTimeKind::Utc)) {}
    ~ManualClock() override { _timers.Clear(); }

    void Advance(TimeSpan span); // throws ArgumentOutOfRangeException if `span` is negative

    DateTime UtcNow() const override { return _utcStart + Elapsed(); }
    TimeSpan Elapsed() const override { return _elapsed; }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return _timers.Add(when, std::move(call)); }

private:
    const DateTime _utcStart;
    std::atomic<TimeSpan> _elapsed = TimeSpan::Zero;
    TimerQueue _timers;
};

// A clock that can run slower or faster than the real one, or stand still. UtcNow() returns the real time.
class ScaledClock final : public ManualClock {
public:
    explicit ScaledClock(const IClock& real) : _real(real) {}

    void AdvanceScaled(TimeSpan realSpan);
    DateTime UtcNow() const override { return _real.UtcNow(); }

    float TimeScale = 1;

private:
    const IClock& _real;
};

} // namespace Qz
