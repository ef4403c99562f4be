#pragma once
// A duration in a simulation, as a signed number of ticks on one of the simulation's clocks.
//
//     SimTimeSpan delay = SimTimeSpan::FromFrames(30);
//     SimTimeSpan cooldown = TimeSpan::FromHours(8);          // on the wall clock
//     if ((end - sim->Now()) > SimTimeSpan::Zero) …
//
// Spans on different clocks can't be combined or compared, not even for equality. Creating a span that is too long
// throws ArgumentOutOfRangeException.
#include "runtime/time/TimeSpan.h"
#include "runtime/types/Equality.h"
#include "simulation/time/SimTimeKind.h"

#include <compare>

namespace Qz {
class ValueView;
}

namespace Qz::DeferredSim {

class SimTimeSpan {
public:
    static constexpr int64_t MaxTicks = (int64_t{1} << 61) - 1;
    static constexpr int64_t MinTicks = -MaxTicks - 1;
    static const SimTimeSpan Zero, MaxValue, MinValue; // don't belong to any clock

    constexpr SimTimeSpan() = default;
    explicit constexpr SimTimeSpan(SimTimeKind kind, int64_t ticks = 0)
        : _spanData(static_cast<uint64_t>(kind) << cKindShift | (static_cast<uint64_t>(ticks) & cTickMask)) {
        if (ticks < MinTicks || ticks > MaxTicks) RaiseOutOfRange();
    }
    constexpr SimTimeSpan(TimeSpan span) : SimTimeSpan(SimTimeKind::WallClock, span.ticks) {}
    static constexpr SimTimeSpan FromTimespan(TimeSpan span) { return span; }
    static constexpr SimTimeSpan FromFrames(int64_t frameCount) { return SimTimeSpan(SimTimeKind::Frame, frameCount); }
    static void Describe(DescriptionOf<SimTimeSpan>& type);

    constexpr int64_t Ticks() const noexcept { return static_cast<int64_t>(_spanData << 2) >> 2; }
    constexpr SimTimeKind Kind() const noexcept { return static_cast<SimTimeKind>(_spanData >> cKindShift); }
    TimeSpan ToTimeSpan() const; // throws InvalidCastException for frames

    constexpr SimTimeSpan As(SimTimeKind kind) const { return With(ResolveCompatibleKind(kind, Kind()), Ticks()); }
    constexpr SimTimeSpan AsFrameKind() const { return As(SimTimeKind::Frame); }
    constexpr SimTimeSpan AsWallClockKind() const { return As(SimTimeKind::WallClock); }
    constexpr SimTimeSpan AsUnknownKind() const { return With(SimTimeKind::Unknown, Ticks()); }
    SimTimeSpan AsWallClockKind(TimeSpan timePerFrame) const;
    constexpr SimTimeSpan ClampAboveZero() const { return Ticks() < 0 ? With(Kind(), 0) : *this; }

    int32_t CompareTo(SimTimeSpan other) const { return Sign(*this <=> other); }
    int32_t CompareTo(TimeSpan other) const { return Sign(*this <=> other); }
    int32_t CompareTo(const ValueView& other) const; // throws ArgumentException for other types
    constexpr int32_t GetHashCode() const noexcept { return Qz::Detail::FoldHash(static_cast<uint64_t>(Ticks())); }
    std::string ToString() const;

    friend constexpr SimTimeSpan operator+(SimTimeSpan a, SimTimeSpan b) {
        return With(ResolveCompatibleKind(a.Kind(), b.Kind()), a.Ticks() + b.Ticks());
    }
    friend constexpr SimTimeSpan operator-(SimTimeSpan a, SimTimeSpan b) {
        return With(ResolveCompatibleKind(a.Kind(), b.Kind()), a.Ticks() - b.Ticks());
    }
    constexpr SimTimeSpan operator-() const { return With(Kind(), -Ticks()); }
    // Returns how many times `b` fits into `a`, as ticks, or 0 if `b` is 0.
    friend constexpr SimTimeSpan operator/(SimTimeSpan a, SimTimeSpan b) {
        return With(ResolveCompatibleKind(a.Kind(), b.Kind()), b.Ticks() == 0 ? 0 : a.Ticks() / b.Ticks());
    }
    friend SimTimeSpan operator*(SimTimeSpan span, double factor);
    friend SimTimeSpan operator*(double factor, SimTimeSpan span) { return span * factor; }
    friend SimTimeSpan operator/(SimTimeSpan span, double divisor);

    friend constexpr std::strong_ordering operator<=>(SimTimeSpan a, SimTimeSpan b) {
        if (!IsCompatibleWith(a.Kind(), b.Kind())) RaiseIncomparable();
        return a.Ticks() <=> b.Ticks();
    }
    friend constexpr std::strong_ordering operator<=>(SimTimeSpan a, TimeSpan b) {
        if (a.Kind() == SimTimeKind::Frame) RaiseIncomparableWithTimeSpan();
        return a.Ticks() <=> b.ticks;
    }
    friend constexpr bool operator==(SimTimeSpan a, SimTimeSpan b) { return (a <=> b) == 0; }
    friend constexpr bool operator==(SimTimeSpan a, TimeSpan b) { return (a <=> b) == 0; }

private:
    static constexpr int32_t cKindShift = 62;
    static constexpr uint64_t cTickMask = (uint64_t{1} << cKindShift) - 1;

    static constexpr SimTimeSpan With(SimTimeKind kind, int64_t ticks) { return SimTimeSpan(kind, ticks); }
    static constexpr int32_t Sign(std::strong_ordering order) { return order < 0 ? -1 : order > 0; }
    [[noreturn]] static void RaiseOutOfRange();
    [[noreturn]] static void RaiseIncomparable();
    [[noreturn]] static void RaiseIncomparableWithTimeSpan();

    uint64_t _spanData = 0; // the kind in the top two bits, the ticks below
};

inline constexpr SimTimeSpan SimTimeSpan::Zero{}, SimTimeSpan::MaxValue{SimTimeKind::Unknown, MaxTicks},
    SimTimeSpan::MinValue{SimTimeKind::Unknown, MinTicks};

} // namespace Qz::DeferredSim
