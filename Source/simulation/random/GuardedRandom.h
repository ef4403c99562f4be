#pragma once
// The random source of a simulation. It throws while the simulation isn't processing, because the server would never
// repeat a draw that isn't part of a command or an advance. Simulation::SetRandom creates it.
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Qz::DeferredSim {

class Simulation;

class GuardedRandom : public Object, public IRandomNumberGenerator {
public:
    GuardedRandom() = default;
    GuardedRandom(const Ref<Simulation>& owningSim, Ref<IRandomNumberGenerator> rand)
        : _owningSim(owningSim), _rand(std::move(rand)) {}

    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override { return _rand->PeekCurrent(); }
    FixedPointNumber GenerateCanonical() override { return Checked().GenerateCanonical(); }
    // Includes `upper`, unlike the other generators.
    FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber upper) override {
        return Checked().Range(lower, upper);
    }
    int32_t Range(int32_t lower, int32_t upper) override { return Checked().Range(lower, upper); }
    int64_t Long() override { return Checked().Long(); }

protected:
    WeakRef<Simulation> _owningSim;
    Ref<IRandomNumberGenerator> _rand;

private:
    IRandomNumberGenerator& Checked() const;
};

// Stored data names this class GuardedRandom<T>, where T is the type as which the inner source was passed in:
// GuardedRandom<IRandomNumberGenerator>.
template<class T> class GuardedRandomOf final : public GuardedRandom {
public:
    using GuardedRandom::GuardedRandom;
    static void Describe(DescriptionOf<GuardedRandomOf>& type);
};

} // namespace Qz::DeferredSim
