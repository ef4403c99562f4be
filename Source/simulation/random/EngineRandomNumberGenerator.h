#pragma once
// This generator is for choices that don't affect the game: which tip to show, or where a spark flies. Its numbers are
// different each time, so no simulation may use it.
//
//     const std::string* tip = QzUtils::PickRandom(tips, *EngineRandomNumberGenerator::Singleton(), weightOf);
//
// Only the main thread may use it.
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Qz::DeferredClient {

class EngineRandomNumberGenerator final : public Object, public DeferredSim::IRandomNumberGenerator {
public:
    static const Ref<EngineRandomNumberGenerator>& Singleton();

    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override; // throws NotSupportedException: its numbers can't be repeated
    FixedPointNumber GenerateCanonical() override;
    FixedPointNumber RangeCanonical(FixedPointNumber, FixedPointNumber) override { return GenerateCanonical(); }
    int32_t Range(int32_t lower, int32_t upper) override;
    int64_t Long() override;
};

} // namespace Qz::DeferredClient
