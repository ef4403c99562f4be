#pragma once
// The clock that a simulation's time is measured on. Times on different clocks can't be combined. `Unknown` can be
// combined with any kind, and the result has that kind.
#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

enum class SimTimeKind : int32_t {
    Unknown,
    Frame,     // frames of the simulation; they may be negative
    WallClock, // ticks of 100 nanoseconds since the start of year 1, UTC
};

void Describe(DescriptionOf<SimTimeKind>& type);

[[noreturn]] void RaiseKindMismatch();

constexpr bool IsCompatibleWith(SimTimeKind lhs, SimTimeKind rhs) noexcept {
    return lhs == rhs || lhs == SimTimeKind::Unknown || rhs == SimTimeKind::Unknown;
}
constexpr SimTimeKind ResolveCompatibleKind(SimTimeKind lhs, SimTimeKind rhs) {
    if (!IsCompatibleWith(lhs, rhs)) RaiseKindMismatch();
    return lhs == SimTimeKind::Unknown ? rhs : lhs;
}

} // namespace Qz::DeferredSim
