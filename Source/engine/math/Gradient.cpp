#include "engine/math/Gradient.h"

#include <algorithm>

namespace Qz::Engine {

QZ_RECORD(GradientKey, time, color)
QZ_RECORD(Gradient, keys)

Color Gradient::At(float time) const {
    if (keys.empty()) return {};
    const auto next = std::ranges::upper_bound(keys, time, {}, &GradientKey::time);
    if (next == keys.begin()) return next->color;
    const GradientKey& before = next[-1];
    if (next == keys.end()) return before.color;
    return Lerp(before.color, next->color, (time - before.time) / (next->time - before.time));
}

} // namespace Qz::Engine
