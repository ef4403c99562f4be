#include "core/numbers/QzMath.h"

#include "core/vectors/Vector3.h"

namespace Qz::Core::Math::QzMath {

float NormalizeAngle(float degrees) {
    const float remainder = std::fmod(degrees, 360.0f);
    return remainder < 0 ? remainder + 360 : remainder;
}

Vector3<float> NormalizeRotation(const Vector3<float>& degrees) {
    return Vector3<float>::Map(&NormalizeAngle, degrees);
}

int32_t RoundUpLogic(FixedPointNumber number) {
    using Limits = std::numeric_limits<int32_t>;
    return static_cast<int32_t>(
        std::clamp<int64_t>(FixedPointNumber::Ceil(number).ToLong(), Limits::min(), Limits::max()));
}

} // namespace Qz::Core::Math::QzMath
