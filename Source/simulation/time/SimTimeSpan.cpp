#include "simulation/time/SimTimeSpan.h"

#include "runtime/numbers/Checked.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void SimTimeSpan::Describe(DescriptionOf<SimTimeSpan>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_spanData", &SimTimeSpan::_spanData).Mark(Serialization::SerializedField());
    type.Constructor<SimTimeKind, int64_t>({"kind", "offset"});
    type.Property("Zero", [] { return Zero; });
    type.Property("MaxValue", [] { return MaxValue; });
    type.Property("MinValue", [] { return MinValue; });
    type.Property("Ticks", &SimTimeSpan::Ticks);
    type.Property("Kind", &SimTimeSpan::Kind);
    type.Method("FromFrames", &SimTimeSpan::FromFrames, {"frameCount"});
    type.Method("FromTimespan", &SimTimeSpan::FromTimespan, {"timeSpan"});
    type.Method("ToTimeSpan", &SimTimeSpan::ToTimeSpan);
    type.Method("As", &SimTimeSpan::As, {"newKind"});
    type.Method("AsFrameKind", &SimTimeSpan::AsFrameKind);
    type.Method<SimTimeSpan (SimTimeSpan::*)() const>("AsWallClockKind", &SimTimeSpan::AsWallClockKind);
    type.Method<SimTimeSpan (SimTimeSpan::*)(TimeSpan) const>("AsWallClockKind", &SimTimeSpan::AsWallClockKind,
                                                              {"timePerFrame"});
    type.Method("AsUnknownKind", &SimTimeSpan::AsUnknownKind);
    type.Method("ClampAboveZero", &SimTimeSpan::ClampAboveZero);
    type.Method<int32_t (SimTimeSpan::*)(SimTimeSpan) const>("CompareTo", &SimTimeSpan::CompareTo, {"other"});
    type.Method<int32_t (SimTimeSpan::*)(TimeSpan) const>("CompareTo", &SimTimeSpan::CompareTo, {"other"});
    type.Implicit(&SimTimeSpan::FromTimespan);
    type.Implicit([](SimTimeSpan span) { return span.ToTimeSpan(); });
}

TimeSpan SimTimeSpan::ToTimeSpan() const {
    if (Kind() == SimTimeKind::Frame)
        throw InvalidCastException("Can't convert from non-wallclock SimTimespan to TimeSpan");
    return {Ticks()};
}

SimTimeSpan SimTimeSpan::AsWallClockKind(TimeSpan timePerFrame) const {
    const int64_t ticks = Kind() == SimTimeKind::Frame ? CheckedMultiply(Ticks(), timePerFrame.ticks) : Ticks();
    return SimTimeSpan(SimTimeKind::WallClock, ticks);
}

SimTimeSpan operator*(SimTimeSpan span, double factor) {
    return SimTimeSpan(span.Kind(), TruncateTo<int64_t>(static_cast<double>(span.Ticks()) * factor));
}

SimTimeSpan operator/(SimTimeSpan span, double divisor) {
    return SimTimeSpan(span.Kind(), TruncateTo<int64_t>(static_cast<double>(span.Ticks()) / divisor));
}

int32_t SimTimeSpan::CompareTo(const ValueView& other) const {
    if (other.Is<SimTimeSpan>()) return CompareTo(other.As<SimTimeSpan>());
    if (other.Is<TimeSpan>()) return CompareTo(other.As<TimeSpan>());
    throw ArgumentException("Comparison must be SimTimeSpan or TimeSpan");
}

std::string SimTimeSpan::ToString() const {
    switch (Kind()) {
    case SimTimeKind::WallClock: return TextOf(TimeSpan{Ticks()});
    case SimTimeKind::Frame: return "Frames: " + std::to_string(Ticks());
    default: return "Unknown: " + std::to_string(Ticks());
    }
}

void SimTimeSpan::RaiseOutOfRange() { throw ArgumentOutOfRangeException("offset"); }
void SimTimeSpan::RaiseIncomparable() {
    throw InvalidOperationException("Can't compare SimTimeSpan with differing SimTimeKind");
}
void SimTimeSpan::RaiseIncomparableWithTimeSpan() {
    throw InvalidOperationException("Can't compare Frame SimTimeSpan with TimeSpan");
}

} // namespace Qz::DeferredSim
