#pragma once
// The clock of the meta game. It shows real time, corrected by the difference between the clocks of client and server,
// and is stored with the player. Tests can make it run faster.
//
//     auto provider = New<ScaledTimeProvider>(clock, offset, clock.UtcNow(), FixedPointNumber::One);
//     provider->ApplyScale(provider->UnscaledCoordinatedNow(), FixedPointNumber(10));        // 10 times as fast
//     provider->SetStableNow(next);                                                          // can't go backwards
//
// ScaledTimeProviderArchiver.h reads the clock's document.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Value.h"
#include "simulation/PersistenceID.h"
#include "simulation/time/ITimeProvider.h"

namespace Qz::DeferredSim {

class ScaledTimeProvider final : public Object, public ITimeProvider {
public:
    using FixedPointNumber = Core::Math::FixedPointNumber;
    using Transform = std::function<int64_t(int64_t)>;
    static const PersistenceID& PID(); // "time_provider"

    explicit ScaledTimeProvider(const IClock& clock) : _clock(clock) {}
    ScaledTimeProvider(const IClock& clock, int64_t offset, DateTime creationTime, FixedPointNumber scale);
    static void Describe(DescriptionOf<ScaledTimeProvider>& type);

    DateTime UnscaledCoordinatedNow() const;
    DateTime CoordinatedNow() const override;
    // Makes time run at the new scale from `coordinatedStartTime` on. That time must not be in the future, because
    // CoordinatedNow() uses the new scale immediately.
    void ApplyScale(DateTime coordinatedStartTime, FixedPointNumber newScale);

    DateTime StableNow() const { return _stableNow; }
    void SetStableNow(DateTime stableNow); // throws InvalidOperationException for an earlier time

    DateTime ScaleApplicationTime() const { return _scaleApplicationTime; }
    DateTime ScaledTimeBasis() const { return _scaledTimeBasis; }
    int64_t Offset = 0;   // server time minus device time, in ticks
    TimeSpan DebugOffset; // added to the resulting time

    // Sets the function that returns how much of the offset applies on this side. Without a transform, the offset is
    // ignored, because the server's own clock needs no correction.
    void SetOffsetTransform(Transform transform) { _offsetTransform = std::move(transform); }
    int64_t TransformedOffset() const { return _offsetTransform ? _offsetTransform(Offset) : 0; }

    std::string ToString() const override;
    Dictionary<std::string, Value> ToJsonObject() const;

private:
    const IClock& _clock;
    Transform _offsetTransform;
    DateTime _scaleApplicationTime; // when the current scale took effect
    DateTime _scaledTimeBasis;      // the value of CoordinatedNow() at _scaleApplicationTime
    DateTime _stableNow;
    FixedPointNumber _scale;
};

} // namespace Qz::DeferredSim
