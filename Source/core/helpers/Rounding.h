#pragma once
// Rounds to multiples of an amount; an amount of 0 gives 0.
//
//     RoundWith(15, 10) == 20, RoundWith(-15, 10) == -20       // halves away from zero
//     CeilingWith(-14, 10) == -10, FloorWith(-14, 10) == -20
//     Ceiling(now, TimeSpan::cTicksPerHour)                    // a DateTime, which keeps its Kind(), or a TimeSpan
//
// Half of an odd amount is rounded down (2 for 5), so RoundWith(12, 5) == 15. Simulated times depend on it.
#include "runtime/time/DateTime.h"

namespace Qz::Core {

namespace Detail {
// Returns the remainder of `value` after the nearest multiple towards zero.
constexpr int64_t RestOf(int64_t value, int64_t amount) {
    if (amount == 0) return value;
    return amount == -1 ? 0 : value % amount; // the smallest integer can't be divided by -1
}
} // namespace Detail

constexpr int64_t RoundWith(int64_t value, int64_t amount) {
    const int64_t rest = Detail::RestOf(value, amount), half = amount >> 1;
    if (rest >= 1 && rest >= half) return value - rest + amount;
    if (rest < 0 && rest <= -half) return value - rest - amount;
    return value - rest;
}
constexpr int64_t CeilingWith(int64_t value, int64_t amount) {
    const int64_t rest = Detail::RestOf(value, amount);
    return value - rest + (rest > 0 ? amount : 0);
}
constexpr int64_t FloorWith(int64_t value, int64_t amount) {
    const int64_t rest = Detail::RestOf(value, amount);
    return value - rest - (rest < 0 ? amount : 0);
}

constexpr TimeSpan Round(TimeSpan span, int64_t ticks) { return {RoundWith(span.ticks, ticks)}; }
constexpr TimeSpan Ceiling(TimeSpan span, int64_t ticks) { return {CeilingWith(span.ticks, ticks)}; }
constexpr TimeSpan Floor(TimeSpan span, int64_t ticks) { return {FloorWith(span.ticks, ticks)}; }

// These throw ArgumentOutOfRangeException if the result is beyond the calendar.
constexpr DateTime Round(DateTime time, int64_t ticks) { return DateTime(RoundWith(time.Ticks(), ticks), time.Kind()); }
constexpr DateTime Ceiling(DateTime time, int64_t ticks) {
    return DateTime(CeilingWith(time.Ticks(), ticks), time.Kind());
}
constexpr DateTime Floor(DateTime time, int64_t ticks) { return DateTime(FloorWith(time.Ticks(), ticks), time.Kind()); }

// Rounds to that many decimals: up if `target` is greater, and down otherwise.
float RoundTowards(float value, float target, int32_t decimals = 2);

} // namespace Qz::Core
