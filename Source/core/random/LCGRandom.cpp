#include "core/random/LCGRandom.h"

#include "runtime/time/SystemClock.h"
#include "runtime/types/Describe.h"

#include <random>

namespace Qz::Core {

void LCGRandom::Describe(DescriptionOf<LCGRandom>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Constructor<int64_t>({"seed"});
    type.Constructor<int64_t, int64_t, int64_t>({"seed", "scalar", "offset"});
    type.Field("_currentSeed", &LCGRandom::_currentSeed);
    type.Field("_scalar", &LCGRandom::_scalar);
    type.Field("_offset", &LCGRandom::_offset);
    type.Property("CurrentSeed", &LCGRandom::CurrentSeed);
    type.Property("PeekCurrent", &LCGRandom::PeekCurrent);
    type.Method("CreateSeed", &LCGRandom::CreateSeed, {"seed"});
    type.Method("AdvanceSeed", &LCGRandom::AdvanceSeed);
    type.Method("Int", &LCGRandom::Int);
    type.Method("Long", &LCGRandom::Long);
    type.Method("Float", &LCGRandom::Float);
    type.Method("Double", &LCGRandom::Double);
    type.Method("FixedPointNumber", &LCGRandom::FixedPointNumber);
    using Fixed = Math::FixedPointNumber;
    type.Method<int32_t (LCGRandom::*)(int32_t, int32_t)>("Range", &LCGRandom::Range, {"min", "max"});
    type.Method<Fixed (LCGRandom::*)(Fixed, Fixed)>("Range", &LCGRandom::Range, {"min", "max"});
}

int64_t LCGRandom::NewTimeBasedSeed() { return CreateSeed(SystemClock::Now().Ticks()); }

int64_t LCGRandom::NewSeed() {
    std::random_device random;
    return std::uniform_int_distribution<int64_t>(INT64_MIN)(random);
}

int32_t LCGRandom::AdvanceSeed() {
    _currentSeed = _currentSeed * _scalar + _offset;
    return static_cast<int32_t>(_currentSeed >> 32) & 0x7FFFFFFF;
}

int64_t LCGRandom::Long() {
    AdvanceSeed();
    return _currentSeed;
}

int32_t LCGRandom::Range(int32_t min, int32_t max) {
    const double share = AdvanceSeed() * 0x1p-31;
    return min + static_cast<int32_t>(share * (max - min + 1));
}

float LCGRandom::Float() { return static_cast<float>(AdvanceSeed()) * 0x1p-31f; }

double LCGRandom::Double() { return AdvanceSeed() / 2147483647.0; }

Math::FixedPointNumber LCGRandom::FixedPointNumber() {
    return Math::FixedPointNumber::CreateRaw(Long() & Math::FixedPointNumber::FractionalMask);
}

Math::FixedPointNumber LCGRandom::Range(Math::FixedPointNumber min, Math::FixedPointNumber max) {
    const int64_t draw = Long() & 0x7FFFFFFFFFFFFFFF;
    const int64_t span = max.Raw() - min.Raw();
    return span == 0 ? max : Math::FixedPointNumber::CreateRaw(min.Raw() + draw % span);
}

} // namespace Qz::Core
