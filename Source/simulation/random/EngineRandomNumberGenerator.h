#pragma once
// A random number generator for choices that don't affect the game, such as which tip to show. Its numbers can't be
// reproduced, so simulations must not use it.
//
//     const std::string* tip = QzUtils::PickRandom(tips, *EngineRandomNumberGenerator::Singleton(), weightOf);
//
// The generator may be used only on the main thread.
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Qz::DeferredClient {

class EngineRandomNumberGenerator final : public Object, public DeferredSim::IRandomNumberGenerator {
public:
    static const Ref<EngineRandomNumberGenerator>& Singleton();

    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override; // throws NotSupportedException: the numbers can't be reproduced
    FixedPointNumber GenerateCanonical() override;
    FixedPointNumber RangeCanonical(FixedPointNumber, FixedPointNumber) override { return GenerateCanonical(); }
    int32_t Range(int32_t lower, int32_t upper) override;
    int64_t Long() override;
};

} // namespace Qz::DeferredClient
