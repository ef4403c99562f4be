#include "toolkit/algorithms/PrimeHelper.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <iterator>

namespace Qz::Core {

namespace {
constexpr int32_t cPrimes[] = {
    3,      7,       11,      17,      23,      29,      37,      47,      59,      71,      89,      107,
    131,    163,     197,     239,     293,     353,     431,     521,     631,     761,     919,     1103,
    1327,   1597,    1931,    2333,    2801,    3371,    4049,    4861,    5839,    7013,    8419,    10103,
    12143,  14591,   17519,   21023,   25229,   30293,   36353,   43627,   52361,   62851,   75431,   90523,
    108631, 130363,  156437,  187751,  225307,  270371,  324449,  389357,  467237,  560689,  672827,  807403,
    968897, 1162687, 1395263, 1674319, 2009191, 2411033, 2893249, 3471899, 4166287, 4999559, 5999471, 7199369};
}

int32_t PrimeHelper::GetPrime(int32_t min) {
    const int32_t* prime = std::lower_bound(std::begin(cPrimes), std::end(cPrimes), min);
    return prime == std::end(cPrimes) ? min : *prime;
}

int32_t PrimeHelper::ExpandPrime(int32_t oldSize) {
    if (oldSize >= cMaxPrimeArrayLength) throw InvalidOperationException("The table can't grow any further.");
    return oldSize > cMaxPrimeArrayLength / 2 ? cMaxPrimeArrayLength : GetPrime(oldSize * 2);
}

} // namespace Qz::Core
