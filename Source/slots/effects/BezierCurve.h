#pragma once
// Bezier curves of any degree. They start at the first point, end at the last one, and are pulled towards those in
// between.
//
//     Vec2 top = Bezier<Vec2>({{0, 0}, {1, 2}, {2, 0}}, 0.5f);            // {1, 1}; any number of points
//     co_await BezierAnimation(coin, 0.6f, purse, above, above);          // flies to the purse at constant speed
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

template<class V> V Bezier(std::vector<V> points, float t) {
    for (size_t left = points.size() - 1; left > 0; --left)
        for (size_t i = 0; i < left; ++i) points[i] = Lerp(points[i], points[i + 1], t);
    return points[0];
}

// Moves the target from its current position to `endPos`, along a curve with the control points `control1` and
// `control2`.
Routine BezierAnimation(SceneObject& target, float duration, Vec3 endPos, Vec3 control1, Vec3 control2,
                        SlotEaseType easing = SlotEaseType::Linear);

} // namespace ZodaDerira2
