#pragma once
// Sizes for hash tables that spread their entries by a remainder.
//
//     size_t buckets = PrimeHelper::GetPrime(16);   // 17
//     buckets = PrimeHelper::ExpandPrime(buckets);  // 37: the size after growth
#include <cstdint>

namespace Qz::Core::PrimeHelper {

inline constexpr int32_t cMaxPrimeArrayLength = 2146435069;

// Gives the first prime of the list that isn't below `min`, or `min` itself beyond the end of the list.
int32_t GetPrime(int32_t min);
// Gives the size that a table grows to: a prime of at least twice the old size, or cMaxPrimeArrayLength where that is
// too much. A table of that size can't grow, and raises InvalidOperationException.
int32_t ExpandPrime(int32_t oldSize);

} // namespace Qz::Core::PrimeHelper
