#pragma once
// Prime sizes for hash tables that choose a bucket by hash code modulo size.
//
//     size_t buckets = PrimeHelper::GetPrime(16);   // 17
//     buckets = PrimeHelper::ExpandPrime(buckets);  // 37: the next size
#include <cstdint>

namespace Qz::Core::PrimeHelper {

inline constexpr int32_t cMaxPrimeArrayLength = 2146435069;

// Returns the smallest prime in a built-in table that is at least `min`, or `min` itself if it exceeds them all.
int32_t GetPrime(int32_t min);
// Returns the next size of a table that grows: GetPrime of twice the old size, but at most cMaxPrimeArrayLength. Throws
// InvalidOperationException if `oldSize` has already reached that maximum.
int32_t ExpandPrime(int32_t oldSize);

} // namespace Qz::Core::PrimeHelper
