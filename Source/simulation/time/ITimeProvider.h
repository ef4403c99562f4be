#pragma once
// The time of a simulation comes from a wall clock (ITimeProvider) or from a stopwatch (IElapsedTimeProvider).
//
//     DateTime now = timeProvider->CoordinatedNow();               // the same on client and server
//
//     auto stopwatch = New<AccumulatedElapsedTimeProvider>();      // advanced by its owner; any thread may read it
//     stopwatch->AddSimTime(frameDelta);
//     auto real = New<ElapsedWallclockTimeProvider>(clock);        // follows the clock in steps
//     real->AdvanceSimTime();                                      // any thread may advance or read it
#include "runtime/objects/Ref.h"
#include "runtime/time/Clock.h"

#include <atomic>
#include <mutex>

namespace Qz::DeferredSim {

class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    static void Describe(DescriptionOf<ITimeProvider>& type);
    virtual DateTime CoordinatedNow() const = 0; // UTC
};

class SystemTimeProvider final : public Object, public ITimeProvider {
public:
    explicit SystemTimeProvider(const IClock& clock) : _clock(clock) {}
    DateTime CoordinatedNow() const override { return _clock.UtcNow(); }

private:
    const IClock& _clock;
};

class IElapsedTimeProvider {
public:
    virtual ~IElapsedTimeProvider() = default;
    virtual TimeSpan ElapsedSimTime() const = 0;
    // Returns ElapsedSimTime() plus the time that the next step will add.
    virtual TimeSpan CurrentElapsedTime() const { return ElapsedSimTime(); }
};

class AccumulatedElapsedTimeProvider final : public Object, public IElapsedTimeProvider {
public:
    TimeSpan ElapsedSimTime() const override { return _elapsedSimTime; }
    void SetElapsedSimTime(TimeSpan elapsed) { _elapsedSimTime = elapsed; }
    void AddSimTime(TimeSpan deltaTime); // throws ArgumentOutOfRangeException if `deltaTime` is negative

private:
    std::atomic<TimeSpan> _elapsedSimTime{TimeSpan::Zero};
};

class ElapsedWallclockTimeProvider final : public Object, public IElapsedTimeProvider {
public:
    explicit ElapsedWallclockTimeProvider(const IClock& clock) : _clock(clock), _lastUpdate(clock.Elapsed()) {}

    TimeSpan ElapsedSimTime() const override;
    TimeSpan CurrentElapsedTime() const override;
    void AdvanceSimTime();
    void ResetUpdateTime(); // excludes the time before this call from the next step

private:
    const IClock& _clock;
    mutable std::mutex _mutex;
    TimeSpan _elapsedSimTime;
    TimeSpan _lastUpdate; // the time of the last step, from a monotonic clock
};

} // namespace Qz::DeferredSim
