#pragma once
// A seeded random number generator for simulations. Each number advances the seed by one step.
//
//     sim->SetRandom(New<LCGRandomAdapter>(New<LCGRandom>(seed)));
#include "core/random/LCGRandom.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Qz::DeferredSim {

class LCGRandomAdapter final : public Object, public IRandomNumberGenerator {
public:
    LCGRandomAdapter() = default;
    explicit LCGRandomAdapter(Ref<Core::LCGRandom> rand) : _rand(std::move(rand)) {}
    static void Describe(DescriptionOf<LCGRandomAdapter>& type);

    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override { return _rand->PeekCurrent(); }
    FixedPointNumber GenerateCanonical() override { return _rand->FixedPointNumber(); }
    FixedPointNumber RangeCanonical(FixedPointNumber lower, FixedPointNumber upper) override { // excludes `upper`
        return _rand->Range(lower, upper);
    }
    int32_t Range(int32_t lower, int32_t upper) override { return _rand->Range(lower, upper); }
    int64_t Long() override { return _rand->Long(); }

private:
    Ref<Core::LCGRandom> _rand;
};

} // namespace Qz::DeferredSim
