#pragma once
// Rounds to multiples of an amount. If the amount is 0, the result is 0.
//
//     RoundWith(15, 10) == 20, RoundWith(-15, 10) == -20       // rounds half away from zero
//     CeilingWith(-14, 10) == -10, FloorWith(-14, 10) == -20
//     Ceiling(now, TimeSpan::cTicksPerHour)                    // a DateTime, which keeps its Kind(), or a TimeSpan
//
// Half of an odd amount is rounded down (2 for 5), so RoundWith(12, 5) == 15. The simulation's timing depends on this.
#include "runtime/time/DateTime.h"

namespace Qz::Core {

namespace Detail {
// Returns the difference between `value` and the nearest multiple towards zero.
constexpr int64_t RemainderOf(int64_t value, int64_t amount) {
    if (amount == 0) return value;
    return amount == -1 ? 0 : value % amount; // dividing the smallest integer by -1 would overflow
}
} // namespace Detail

constexpr int64_t RoundWith(int64_t value, int64_t amount) {
    const int64_t remainder = Detail::RemainderOf(value, amount), half = amount >> 1;
    if (remainder >= 1 && remainder >= half) return value - remainder + amount;
    if (remainder < 0 && remainder <= -half) return value - remainder - amount;
    return value - remainder;
}
constexpr int64_t CeilingWith(int64_t value, int64_t amount) {
    const int64_t remainder = Detail::RemainderOf(value, amount);
    return value - remainder + (remainder > 0 ? amount : 0);
}
constexpr int64_t FloorWith(int64_t value, int64_t amount) {
    const int64_t remainder = Detail::RemainderOf(value, amount);
    return value - remainder - (remainder < 0 ? amount : 0);
}

constexpr TimeSpan Round(TimeSpan span, int64_t ticks) { return {RoundWith(span.ticks, ticks)}; }
constexpr TimeSpan Ceiling(TimeSpan span, int64_t ticks) { return {CeilingWith(span.ticks, ticks)}; }
constexpr TimeSpan Floor(TimeSpan span, int64_t ticks) { return {FloorWith(span.ticks, ticks)}; }

// Throw ArgumentOutOfRangeException if the result is outside the range of DateTime.
constexpr DateTime Round(DateTime time, int64_t ticks) { return DateTime(RoundWith(time.Ticks(), ticks), time.Kind()); }
constexpr DateTime Ceiling(DateTime time, int64_t ticks) {
    return DateTime(CeilingWith(time.Ticks(), ticks), time.Kind());
}
constexpr DateTime Floor(DateTime time, int64_t ticks) { return DateTime(FloorWith(time.Ticks(), ticks), time.Kind()); }

// Rounds to `decimals` decimal places: up if `target` is greater than the value, otherwise down.
float RoundTowards(float value, float target, int32_t decimals = 2);

} // namespace Qz::Core
