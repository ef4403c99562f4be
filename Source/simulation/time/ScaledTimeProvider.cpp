#include "simulation/time/ScaledTimeProvider.h"

#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

const PersistenceID& ScaledTimeProvider::PID() {
    static const PersistenceID sPID("time_provider");
    return sPID;
}

ScaledTimeProvider::ScaledTimeProvider(const IClock& clock, int64_t offset, DateTime creationTime,
                                       FixedPointNumber scale)
    : Offset(offset), _clock(clock), _scaleApplicationTime(creationTime), _scaledTimeBasis(creationTime),
      _scale(scale) {}

void ScaledTimeProvider::Describe(DescriptionOf<ScaledTimeProvider>& type) {
    using Serialization::SerializedField;
    type.Implements<ITimeProvider>().Mark(Serialization::SerializedType());
    type.Field("_scaleApplicationTime", &ScaledTimeProvider::_scaleApplicationTime).Mark(SerializedField());
    type.Field("_scaledTimeBasis", &ScaledTimeProvider::_scaledTimeBasis).Mark(SerializedField());
    type.Field("_stableNow", &ScaledTimeProvider::_stableNow).Mark(SerializedField());
    type.Field("_scale", &ScaledTimeProvider::_scale).Mark(SerializedField());
    type.Field("Offset", &ScaledTimeProvider::Offset).Mark(SerializedField());
    type.Field("DebugOffset", &ScaledTimeProvider::DebugOffset).Mark(SerializedField());
    type.Property("CoordinatedNow", &ScaledTimeProvider::CoordinatedNow);
    type.Property("UnscaledCoordinatedNow", &ScaledTimeProvider::UnscaledCoordinatedNow);
    type.Property("StableNow", &ScaledTimeProvider::StableNow, &ScaledTimeProvider::SetStableNow);
}

DateTime ScaledTimeProvider::UnscaledCoordinatedNow() const { return _clock.UtcNow() + TimeSpan{TransformedOffset()}; }

DateTime ScaledTimeProvider::CoordinatedNow() const {
    const TimeSpan real = UnscaledCoordinatedNow() - _scaleApplicationTime;
    return (_scaledTimeBasis + TimeSpan{_scale.MultiplyToLong(real.ticks)} + DebugOffset).WithKind(DateTimeKind::Utc);
}

void ScaledTimeProvider::ApplyScale(DateTime coordinatedStartTime, FixedPointNumber newScale) {
    const TimeSpan real = coordinatedStartTime - _scaleApplicationTime;
    _scaledTimeBasis = _scaledTimeBasis + TimeSpan{_scale.MultiplyToLong(real.ticks)};
    _scaleApplicationTime = coordinatedStartTime;
    _scale = newScale;
}

void ScaledTimeProvider::SetStableNow(DateTime stableNow) {
    if (stableNow < _stableNow)
        throw InvalidOperationException(
            Format("StableNow can't move backwards in time. From {0} to {1}", _stableNow.Ticks(), stableNow.Ticks()));
    _stableNow = stableNow;
}

std::string ScaledTimeProvider::ToString() const {
    const DateTime now = CoordinatedNow();
    return "ScaledTimeProvider {" +
           Format("\"Offset\": {0}, \"Scale\": {1}, \"CoordinatedNow\": \"{2} ({3} ticks)\" ", Offset, _scale, now,
                  now.Ticks()) +
           "}";
}

Dictionary<std::string, Value> ScaledTimeProvider::ToJsonObject() const {
    const auto describe = [](DateTime time) { return Value(Format("{0}-{1}", time.Ticks(), time)); };
    return {{"_scaleApplicationTime", describe(_scaleApplicationTime)},
            {"_scaledTimeBasis", describe(_scaledTimeBasis)},
            {"_stableNow", describe(_stableNow)},
            {"_scale", _scale},
            {"DebugOffset", Format("{0}-{1}", DebugOffset.ticks, DebugOffset)}};
}

} // namespace Qz::DeferredSim
