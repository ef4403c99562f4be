#pragma once
// A point in time in a simulation, as a number of ticks on one of the simulation's clocks.
//
//     SimTime start = SimTime::FromFrame(0);                  // the bingo simulations count frames
//     SimTime end = DateTime({2021, 3, 4}, DateTimeKind::Utc); // the meta simulation uses the wall clock
//     end + TimeSpan::FromHours(8), end - sim->Now(), end.ToDateTime()
//
// Times on different clocks are never equal. Ordering, adding or subtracting them throws InvalidOperationException.
// MaxValue and Zero don't belong to any clock and can be combined with any time. A DateTime of unspecified kind is
// treated as UTC, because client and server may be in different time zones.
#include "core/helpers/Rounding.h"
#include "runtime/time/DateTime.h"
#include "simulation/time/SimTimeSpan.h"

namespace Qz {
class ValueView;
}

namespace Qz::DeferredSim {

class SimTime {
public:
    static constexpr int64_t MaxTicks = (int64_t{1} << 62) - 1;
    static constexpr int64_t MinTicks = 0;
    static constexpr int64_t cMinFrame = -MaxTicks - 1;
    static const SimTime MaxValue, Zero, MinFrameTime;

    constexpr SimTime() = default;
    explicit constexpr SimTime(SimTimeKind kind, int64_t ticks = 0)
        : _timeData(static_cast<uint64_t>(ticks) | static_cast<uint64_t>(kind) << cKindShift) {
        if (ticks > MaxTicks || ticks < (kind == SimTimeKind::Frame ? cMinFrame : MinTicks))
            RaiseInvalidTicks(kind, ticks);
    }
    SimTime(DateTime time) : SimTime(SimTimeKind::WallClock, UtcTicks(time)) {}
    static SimTime FromDateTime(DateTime time) { return time; }
    static constexpr SimTime FromFrame(int64_t frameNumber) { return SimTime(SimTimeKind::Frame, frameNumber); }
    static void Describe(DescriptionOf<SimTime>& type);

    // Negative frames are stored unchanged. Only negative frames have both top bits set.
    constexpr int64_t Ticks() const noexcept {
        return static_cast<int64_t>(_timeData >= cNegativeFrame ? _timeData : _timeData & cTickMask);
    }
    constexpr SimTimeKind Kind() const noexcept {
        return _timeData >= cNegativeFrame ? SimTimeKind::Frame : static_cast<SimTimeKind>(_timeData >> cKindShift);
    }
    DateTime ToDateTime() const; // in UTC; throws InvalidCastException for frames

    constexpr SimTime As(SimTimeKind kind) const { return SimTime(ResolveCompatibleKind(kind, Kind()), Ticks()); }
    constexpr SimTime AsWallClockKind() const { return As(SimTimeKind::WallClock); }
    constexpr SimTime AsFrameKind() const { return As(SimTimeKind::Frame); }
    constexpr SimTime AsUnknownKind() const { return SimTime(SimTimeKind::Unknown, Ticks()); }

    // Round the time to a multiple of `ticks`.
    constexpr SimTime Floor(int64_t ticks) const { return SimTime(Kind(), Core::FloorWith(Ticks(), ticks)); }
    constexpr SimTime Ceiling(int64_t ticks) const { return SimTime(Kind(), Core::CeilingWith(Ticks(), ticks)); }
    constexpr SimTime Round(int64_t ticks) const { return SimTime(Kind(), Core::RoundWith(Ticks(), ticks)); }

    int32_t CompareTo(SimTime other) const { return Sign(*this <=> other); }
    int32_t CompareTo(DateTime other) const { return Sign(*this <=> other); }
    int32_t CompareTo(const ValueView& other) const; // throws ArgumentException for other types
    bool Equals(const ValueView& other) const;       // false for other types
    constexpr int32_t GetHashCode() const noexcept { return Qz::Detail::FoldHash(static_cast<uint64_t>(Ticks())); }
    std::string ToString() const;

    friend constexpr SimTime operator+(SimTime time, SimTimeSpan span) {
        return SimTime(ResolveCompatibleKind(time.Kind(), span.Kind()), time.Ticks() + span.Ticks());
    }
    friend constexpr SimTime operator-(SimTime time, SimTimeSpan span) {
        return SimTime(ResolveCompatibleKind(time.Kind(), span.Kind()), time.Ticks() - span.Ticks());
    }
    friend constexpr SimTimeSpan operator-(SimTime a, SimTime b) {
        return SimTimeSpan(ResolveCompatibleKind(a.Kind(), b.Kind()), a.Ticks() - b.Ticks());
    }
    friend SimTime operator+(SimTime time, TimeSpan span); // returns a wall clock time
    friend SimTime operator-(SimTime time, TimeSpan span); // also returns a wall clock time

    friend constexpr std::strong_ordering operator<=>(SimTime a, SimTime b) {
        if (!IsCompatibleWith(a.Kind(), b.Kind())) RaiseIncomparable(a.Kind(), b.Kind());
        return a.Ticks() <=> b.Ticks();
    }
    friend std::strong_ordering operator<=>(SimTime a, DateTime b) {
        if (a.Kind() == SimTimeKind::Frame) RaiseIncomparableWithDateTime();
        return a.Ticks() <=> UtcTicks(b);
    }
    friend constexpr bool operator==(SimTime a, SimTime b) noexcept {
        return a.Ticks() == b.Ticks() && IsCompatibleWith(a.Kind(), b.Kind());
    }
    friend bool operator==(SimTime a, DateTime b) { return a.Kind() != SimTimeKind::Frame && a.Ticks() == UtcTicks(b); }

private:
    static constexpr int32_t cKindShift = 62;
    static constexpr uint64_t cTickMask = (uint64_t{1} << cKindShift) - 1;
    static constexpr uint64_t cNegativeFrame = ~cTickMask;

    static int64_t UtcTicks(DateTime time) {
        return time.Kind() == DateTimeKind::Local ? time.ToUniversalTime().Ticks() : time.Ticks();
    }
    static constexpr int32_t Sign(std::strong_ordering order) { return order < 0 ? -1 : order > 0; }
    [[noreturn]] static void RaiseInvalidTicks(SimTimeKind kind, int64_t ticks);
    [[noreturn]] static void RaiseIncomparable(SimTimeKind a, SimTimeKind b);
    [[noreturn]] static void RaiseIncomparableWithDateTime();

    uint64_t _timeData = 0; // the kind in the top two bits, the ticks below
};

inline constexpr SimTime SimTime::MaxValue{SimTimeKind::Unknown, MaxTicks}, SimTime::Zero{},
    SimTime::MinFrameTime{SimTimeKind::Frame, cMinFrame};

} // namespace Qz::DeferredSim
