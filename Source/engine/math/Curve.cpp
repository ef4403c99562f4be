#include "engine/math/Curve.h"

namespace Qz::Engine {

QZ_RECORD(CurveKey, time, value, slopeIn, slopeOut)
QZ_RECORD(Curve, keys)

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    const auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const CurveKey &a = next[-1], &b = next[0];
    const float span = b.time - a.time, t = (time - a.time) / span, s = 1 - t;
    return s * s * (1 + 2 * t) * a.value + t * t * (3 - 2 * t) * b.value +
           s * t * span * (s * a.slopeOut - t * b.slopeIn);
}

} // namespace Qz::Engine
