#pragma once
// The source of all random numbers in a simulation. Client and server get the same numbers from it.
//
//     int32_t die = sim->Random()->Range(1, 6);           // both bounds included
//     FixedPointNumber share = random->GenerateCanonical();
//     Shuffle(*random, cards);                            // RandomPicks.h
//
// Generate only one number per statement, because compilers evaluate the arguments of a call in different orders.
#include "core/numbers/FixedPointNumber.h"

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

class IRandomNumberGenerator {
public:
    using FixedPointNumber = Core::Math::FixedPointNumber;

    virtual ~IRandomNumberGenerator() = default;
    static void Describe(DescriptionOf<IRandomNumberGenerator>& type);

    virtual int64_t PeekCurrent() const = 0;          // returns the generator's state without changing it
    virtual FixedPointNumber GenerateCanonical() = 0; // at least 0 and less than 1
    virtual FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber upper) = 0;
    virtual int32_t Range(int32_t lower, int32_t upper) = 0; // both bounds included
    virtual int64_t Long() = 0;

    // Returns a number between the bounds, both included. Throws OverflowException if `upper` is the largest possible
    // number.
    FixedPointNumber Range(FixedPointNumber lower, FixedPointNumber upper);
};

} // namespace Qz::DeferredSim
