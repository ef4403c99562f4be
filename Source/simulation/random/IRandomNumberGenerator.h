#pragma once
// What everything random in a simulation is drawn from: client and server get the same numbers.
//
//     int32_t die = sim->Random()->Range(1, 6);           // both included
//     FixedPointNumber share = random->GenerateCanonical();
//     Shuffle(*random, cards);                             // RandomPicks.h
//
// Make one draw a statement: compilers differ in the order in which they compute the arguments of a call.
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

    virtual int64_t PeekCurrent() const = 0;          // the state, without a draw
    virtual FixedPointNumber GenerateCanonical() = 0; // from 0 up to, but not including, 1
    virtual FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber upper) = 0;
    virtual int32_t Range(int32_t lower, int32_t upper) = 0; // both included
    virtual int64_t Long() = 0;

    // Both included. Raises OverflowException for an upper bound that is the greatest number of all.
    FixedPointNumber Range(FixedPointNumber lower, FixedPointNumber upper);
};

} // namespace Qz::DeferredSim
