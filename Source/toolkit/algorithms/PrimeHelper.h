#pragma once
// Sizes for hash tables that distribute their entries by remainder.
//
//     size_t buckets = PrimeHelper::GetPrime(16);   // 17
//     buckets = PrimeHelper::ExpandPrime(buckets);  // 37: the size after growth
#include <cstdint>

namespace Qz::Core::PrimeHelper {

inline constexpr int32_t cMaxPrimeArrayLength = 2146435069;

// Returns the first prime in the list that isn't below `min`, or `min` itself if it is above all of them.
int32_t GetPrime(int32_t min);
// Returns the size that a table grows to: a prime of at least twice the old size, or cMaxPrimeArrayLength if that would
// be too large. Throws InvalidOperationException if the table has that size already.
int32_t ExpandPrime(int32_t oldSize);

} // namespace Qz::Core::PrimeHelper
