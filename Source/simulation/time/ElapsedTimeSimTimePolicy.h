#pragma once
// Measures a simulation's time in frames, based on a stopwatch. The bingo simulations use this policy.
//
//     auto policy = New<ElapsedTimeSimTimePolicy>(stopwatch, 1, 1'000'000);   // 1 tick per frame; 10 updates a second
//     sim->UpdateTo(sim->NextUpdateTime());                                   // every 0.1 s, or when a timer is due
//
// Fractions of a frame are carried over to the next frame. Time that passes while the simulation isn't loaded doesn't
// count.
#include "simulation/time/ISimTimePolicy.h"
#include "simulation/time/ITimeProvider.h"

namespace Qz::DeferredSim {

class ElapsedTimeSimTimePolicy final : public Object, public ISimTimePolicy {
public:
    class ElapsedTimeData final : public Object, public ISimTimeData {
    public:
        ElapsedTimeData() = default;
        explicit ElapsedTimeData(TimeSpan elapsed, SimTime now = SimTime::FromFrame(0))
            : LastMeasuredElapsedTimePoint(elapsed), CurrentTime(now) {}
        static void Describe(DescriptionOf<ElapsedTimeData>& type);
        SimTime Now() const override { return CurrentTime; }

        TimeSpan LastMeasuredElapsedTimePoint; // the stopwatch's time at CurrentTime
        SimTime CurrentTime;
    };

    ElapsedTimeSimTimePolicy(Ref<IElapsedTimeProvider> elapsedTimeProvider, int64_t ticksPerSimFrame,
                             int64_t minFramesBetweenUpdate)
        : _elapsedTimeProvider(std::move(elapsedTimeProvider)), _ticksPerSimFrame(ticksPerSimFrame),
          _minFramesBetweenUpdate(minFramesBetweenUpdate) {}

    int64_t TicksPerSimFrame() const noexcept { return _ticksPerSimFrame; }
    SimTimeSpan MinIntervalBetweenUpdates() const { return SimTimeSpan::FromFrames(_minFramesBetweenUpdate); }

    Ref<ISimTimeData> GenerateInitialTimeData() override;
    Ref<ISimTimeData> RebindTimeData(const Ref<ISimTimeData>& simTimeData) override;
    SimTime GetCurrentTime(const ISimTimeData& simTimeData) const override;
    SimTime DetermineNextUpdateTime(const Simulation& simulation, const ISimTimeData& simTimeData) const override;
    void AdvanceSimTime(ISimTimeData& simTimeData, SimTime newNow, SimTime targetTime) override;
    // Discards the time by which the stalled simulation has fallen behind.
    void OnStalled(ISimTimeData& simTimeData, SimTime targetTimeWithoutStall) override;

    // Convert between the stopwatch's time and the simulation's time.
    SimTime GetSimTime(const ISimTimeData& simTimeData, TimeSpan elapsed) const;
    TimeSpan GetTargetElapsedTime(const ISimTimeData& simTimeData, SimTime simTime) const;
    TimeSpan GetElapsedTime(SimTimeSpan frames) const { return {frames.Ticks() * _ticksPerSimFrame}; }
    TimeSpan GetElapsedTime(SimTime end, SimTime start) const { return GetElapsedTime(end - start); }
    TimeSpan GetUnquantizedElapsedTime(const ISimTimeData& simTimeData) const; // since frame 0, with fractional frames
    TimeSpan GetCurrentElapsedTime() const { return _elapsedTimeProvider->CurrentElapsedTime(); }

    void SetCurrentTime(ISimTimeData& simTimeData, SimTime target); // makes GetCurrentTime() return `target`

private:
    SimTimeSpan FramesUntil(const ISimTimeData& simTimeData, TimeSpan elapsed) const;

    Ref<IElapsedTimeProvider> _elapsedTimeProvider;
    int64_t _ticksPerSimFrame;
    int64_t _minFramesBetweenUpdate;
};

} // namespace Qz::DeferredSim
