#pragma once
// Everything random in a simulation is drawn from such a generator. Client and server get the same numbers from it.
//
//     int32_t die = sim->Random()->Range(1, 6);           // both included
//     FixedPointNumber share = random->GenerateCanonical();
//     Shuffle(*random, cards);                             // RandomPicks.h
//
// Draw only once in a statement: compilers differ in the order in which they compute the arguments of a call.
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
    virtual FixedPointNumber GenerateCanonical() = 0; // from 0 up to, but not including, 1
    virtual FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber upper) = 0;
    virtual int32_t Range(int32_t lower, int32_t upper) = 0; // both included
    virtual int64_t Long() = 0;

    // Draws a number between the bounds, both included. Throws OverflowException if the upper bound is the largest
    // number that there is.
    FixedPointNumber Range(FixedPointNumber lower, FixedPointNumber upper);
};

} // namespace Qz::DeferredSim
