#pragma once
// The clock of the meta game, which is stored with the player. It shows real time, corrected by the difference between
// the clocks of client and server. Tests can let it run faster.
//
//     auto provider = New<ScaledTimeProvider>(clock, offset, clock.UtcNow(), FixedPointNumber::One);
//     provider->ApplyScale(provider->UnscaledCoordinatedNow(), FixedPointNumber(10));        // from here on
//     provider->SetStableNow(next);                                                          // only forward
//
// Its document is read by ScaledTimeProviderArchiver.h.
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
    // Time runs at the new scale from `coordinatedStartTime` on, and at the old one until then.
    void ApplyScale(DateTime coordinatedStartTime, FixedPointNumber newScale);

    DateTime StableNow() const { return _stableNow; }
    void SetStableNow(DateTime stableNow); // InvalidOperationException for an earlier one

    DateTime ScaleApplicationTime() const { return _scaleApplicationTime; }
    DateTime ScaledTimeBasis() const { return _scaledTimeBasis; }
    int64_t Offset = 0;   // ticks from the device's clock to the server's
    TimeSpan DebugOffset; // added to everything else

    // The transform returns how much of the offset counts on this side. Without one, none of it does: the server's own
    // clock needs no correction.
    void SetOffsetTransform(Transform transform) { _offsetTransform = std::move(transform); }
    int64_t TransformedOffset() const { return _offsetTransform ? _offsetTransform(Offset) : 0; }

    std::string ToString() const override;
    Dictionary<std::string, Value> ToJsonObject() const;

private:
    const IClock& _clock;
    Transform _offsetTransform;
    DateTime _scaleApplicationTime; // when the scale began to count
    DateTime _scaledTimeBasis;      // the value of CoordinatedNow at that moment
    DateTime _stableNow;
    FixedPointNumber _scale;
};

} // namespace Qz::DeferredSim
