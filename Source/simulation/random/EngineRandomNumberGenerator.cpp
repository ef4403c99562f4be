#include "simulation/random/EngineRandomNumberGenerator.h"

#include <algorithm>
#include <random>

namespace Qz::DeferredClient {

static std::mt19937_64& Source() {
    static std::mt19937_64 sSource{std::random_device()()};
    return sSource;
}

const Ref<EngineRandomNumberGenerator>& EngineRandomNumberGenerator::Singleton() {
    static const Ref<EngineRandomNumberGenerator> sSingleton = New<EngineRandomNumberGenerator>();
    return sSingleton;
}

int64_t EngineRandomNumberGenerator::PeekCurrent() const {
    throw NotSupportedException("The state of the engine's random numbers isn't known.");
}

Core::Math::FixedPointNumber EngineRandomNumberGenerator::GenerateCanonical() {
    return FixedPointNumber::CreateRaw(Long() & FixedPointNumber::FractionalMask);
}

int32_t EngineRandomNumberGenerator::Range(int32_t lower, int32_t upper) {
    return std::uniform_int_distribution(lower, std::max(lower, upper))(Source());
}

int64_t EngineRandomNumberGenerator::Long() { return static_cast<int64_t>(Source()()); }

} // namespace Qz::DeferredClient
