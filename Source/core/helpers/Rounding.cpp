#include "core/helpers/Rounding.h"

#include <cmath>

namespace Qz::Core {

float RoundTowards(float value, float target, int32_t decimals) {
    const auto scale = static_cast<float>(std::pow(10.0, decimals));
    const float scaled = scale * value;
    return (value < target ? std::ceil(scaled) : std::floor(scaled)) / scale;
}

} // namespace Qz::Core
