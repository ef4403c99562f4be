#include "slots/effects/BezierCurve.h"

#include <cmath>

namespace ZodaDerira2 {

static constexpr size_t cPieces = 32;

Routine BezierAnimation(SceneObject& target, float duration, Vec3 endPos, Vec3 control1, Vec3 control2,
                        SlotEaseType easing) {
    const std::vector<Vec3> points{target.WorldPosition(), control1, control2, endPos};
    std::vector<float> lengths{0}; // length of the path from the start to the end of each piece
    Vec3 last = points[0];
    for (size_t i = 1; i <= cPieces; ++i) {
        const Vec3 next = Bezier(points, static_cast<float>(i) / cPieces);
        lengths.push_back(lengths.back() + std::sqrt(Dot(next - last, next - last)));
        last = next;
    }
    const auto path = [points, lengths](float t) {
        const float wanted = t * lengths.back();
        const auto after = std::ranges::upper_bound(lengths, wanted);
        if (t >= 1 || after == lengths.end() || after == lengths.begin()) return t > 0 ? points.back() : points[0];
        const float part = (wanted - after[-1]) / (after[0] - after[-1]);
        return Bezier(points, (static_cast<float>(after - lengths.begin() - 1) + part) / cPieces);
    };
    return TweenAlong(target, duration, path, easing);
}

} // namespace ZodaDerira2
