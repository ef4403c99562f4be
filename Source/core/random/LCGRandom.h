#pragma once
// The random number generator for game outcomes. The client and the server get the same numbers from the same seed.
//
//     Ref<LCGRandom> random = New<LCGRandom>(seed);
//     int32_t die = random->Range(1, 6);                  // from 1 to 6, inclusive
//     New<LCGRandom>(random->CurrentSeed())->Int();       // continues the sequence of `random`
//
// Every number advances the seed exactly once. Stored and replayed games depend on how each number is computed from the
// seed, so the computation must never change.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/objects/Ref.h"

namespace Qz::Core {

class LCGRandom : public Object {
public:
    static constexpr int64_t DefaultScalar = 1140671485;
    static constexpr int64_t DefaultOffset = 12820163;

    LCGRandom() : LCGRandom(NewTimeBasedSeed()) {}
    explicit LCGRandom(int64_t seed, int64_t scalar = DefaultScalar, int64_t offset = DefaultOffset)
        : _currentSeed(seed), _scalar(scalar), _offset(offset) {}
    static void Describe(DescriptionOf<LCGRandom>& type);

    // Returns a seed whose lower half only changes every seven minutes. FixedPointNumber() depends on that half alone.
    static int64_t NewTimeBasedSeed();
    static int64_t NewSeed(); // random in all bits, so it can't be guessed
    static constexpr int64_t CreateSeed(int64_t seed) { return (seed << 32) ^ (seed >> 32); }

    int64_t CurrentSeed() const { return _currentSeed; }
    int64_t PeekCurrent() const { return _currentSeed; }

    virtual int32_t AdvanceSeed(); // returns 31 random bits
    int32_t Int() { return AdvanceSeed(); }
    int64_t Long();
    int32_t Range(int32_t min, int32_t max); // min to max, inclusive
    float Float();                           // 0 to 1, inclusive
    double Double();
    Math::FixedPointNumber FixedPointNumber();                                            // 0 to 1, excluding 1
    Math::FixedPointNumber Range(Math::FixedPointNumber min, Math::FixedPointNumber max); // min to max, excluding max

private:
    int64_t _currentSeed;
    int64_t _scalar;
    int64_t _offset;
};

} // namespace Qz::Core
