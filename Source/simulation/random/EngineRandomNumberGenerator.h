#pragma once
// Random numbers that decide nothing: which tip to show, where a spark flies. They come out otherwise each time, so no
// simulation may use them.
//
//     const std::string* tip = QzUtils::PickRandom(tips, *EngineRandomNumberGenerator::Singleton(), weightOf);
//
// For the main thread.
#include "runtime/objects/Ref.h"
#include "simulation/random/IRandomNumberGenerator.h"

namespace Qz::DeferredClient {

class EngineRandomNumberGenerator final : public Object, public DeferredSim::IRandomNumberGenerator {
public:
    static const Ref<EngineRandomNumberGenerator>& Singleton();

    using IRandomNumberGenerator::Range;
    int64_t PeekCurrent() const override; // NotSupportedException: nobody could repeat what follows
    FixedPointNumber GenerateCanonical() override;
    FixedPointNumber RangeCanonical(FixedPointNumber, FixedPointNumber) override { return GenerateCanonical(); }
    int32_t Range(int32_t lower, int32_t upper) override;
    int64_t Long() override;
};

} // namespace Qz::DeferredClient
