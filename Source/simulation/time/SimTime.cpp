#include "simulation/time/SimTime.h"

#include "runtime/text/Format.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void SimTime::Describe(DescriptionOf<SimTime>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_timeData", &SimTime::_timeData).Mark(Serialization::SerializedField());
    type.Constructor<SimTimeKind, int64_t>({"kind", "offset"});
    type.Property("Zero", [] { return Zero; });
    type.Property("MaxValue", [] { return MaxValue; });
    type.Property("MinFrameTime", [] { return MinFrameTime; });
    type.Property("Ticks", &SimTime::Ticks);
    type.Property("Kind", &SimTime::Kind);
    type.Method("FromFrame", &SimTime::FromFrame, {"frameNumber"});
    type.Method("FromDateTime", &SimTime::FromDateTime, {"time"});
    type.Method("ToDateTime", &SimTime::ToDateTime);
    type.Method("As", &SimTime::As, {"newKind"});
    type.Method("AsWallClockKind", &SimTime::AsWallClockKind);
    type.Method("AsFrameKind", &SimTime::AsFrameKind);
    type.Method("AsUnknownKind", &SimTime::AsUnknownKind);
    type.Method("Floor", &SimTime::Floor, {"ticks"});
    type.Method("Ceiling", &SimTime::Ceiling, {"ticks"});
    type.Method("Round", &SimTime::Round, {"ticks"});
    type.Method<int32_t (SimTime::*)(SimTime) const>("CompareTo", &SimTime::CompareTo, {"other"});
    type.Method<int32_t (SimTime::*)(DateTime) const>("CompareTo", &SimTime::CompareTo, {"other"});
    type.Implicit(&SimTime::FromDateTime);
    type.Implicit([](SimTime time) { return time.ToDateTime(); });
}

DateTime SimTime::ToDateTime() const {
    if (Kind() == SimTimeKind::Frame)
        throw InvalidCastException("Can't convert from non-wallclock SimTime to DateTime");
    return DateTime(Ticks(), DateTimeKind::Utc);
}

static SimTime Move(SimTime time, TimeSpan rhs, bool isForward) {
    if (time.Kind() == SimTimeKind::Frame)
        throw InvalidOperationException(isForward ? "Non-wallclock SimTime cannot have TimeSpan added to it!"
                                                  : "Non-wallclock SimTime cannot have TimeSpan subtracted from it!");
    int64_t ticks;
    const bool overflows = isForward ? __builtin_add_overflow(time.Ticks(), rhs.ticks, &ticks)
                                     : __builtin_sub_overflow(time.Ticks(), rhs.ticks, &ticks);
    if (overflows || ticks < SimTime::MinTicks || ticks > SimTime::MaxTicks)
        throw ArgumentOutOfRangeException("rhs", isForward ? "Added TimeSpan's number of ticks was out of range!"
                                                           : "Subtracted TimeSpan's number of ticks was out of range!");
    return SimTime(SimTimeKind::WallClock, ticks);
}
SimTime operator+(SimTime time, TimeSpan span) { return Move(time, span, true); }
SimTime operator-(SimTime time, TimeSpan span) { return Move(time, span, false); }

int32_t SimTime::CompareTo(const ValueView& other) const {
    if (other.Is<SimTime>()) return CompareTo(other.As<SimTime>());
    if (other.Is<DateTime>()) return CompareTo(other.As<DateTime>());
    throw ArgumentException("Comparison must be SimTime or DateTime");
}

bool SimTime::Equals(const ValueView& other) const {
    return other.Is<SimTime>() ? *this == other.As<SimTime>() : other.Is<DateTime>() && *this == other.As<DateTime>();
}

std::string SimTime::ToString() const {
    switch (Kind()) {
    case SimTimeKind::WallClock: return TextOf(ToDateTime());
    case SimTimeKind::Frame: return "Frame: " + std::to_string(Ticks());
    default: return "Unknown: " + std::to_string(Ticks());
    }
}

void SimTime::RaiseInvalidTicks(SimTimeKind kind, int64_t ticks) {
    if (kind == SimTimeKind::WallClock || (kind == SimTimeKind::Unknown && ticks < 0))
        throw Exception("only SimTimeKind.Frame permits negative tick counts");
    throw ArgumentOutOfRangeException("offset");
}
void SimTime::RaiseIncomparable(SimTimeKind a, SimTimeKind b) {
    throw InvalidOperationException(Format("Can't compare SimTime with differing SimTimeKind ({0} - {1})", a, b));
}
void SimTime::RaiseIncomparableWithDateTime() {
    throw InvalidOperationException("Can't compare Frame SimTime with DateTime");
}

} // namespace Qz::DeferredSim
