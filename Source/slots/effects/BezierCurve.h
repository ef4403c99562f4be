#pragma once
// Curves through space that begin at their first point, end at their last one, and are drawn towards the others.
//
//     Vec2 top = Bezier<Vec2>({{0, 0}, {1, 2}, {2, 0}}, 0.5f);            // {1, 1}; any number of points
//     co_await BezierAnimation(coin, 0.6f, purse, above, above);          // flies there at an even speed
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

template<class V> V Bezier(std::vector<V> points, float t) {
    for (size_t left = points.size() - 1; left > 0; --left)
        for (size_t i = 0; i < left; ++i) points[i] = Lerp(points[i], points[i + 1], t);
    return points[0];
}

// Moves the target from its current place to `endPos`, on a curve that is drawn towards `control1` and then `control2`.
Routine BezierAnimation(SceneObject& target, float duration, Vec3 endPos, Vec3 control1, Vec3 control2,
                        SlotEaseType easing = SlotEaseType::Linear);

} // namespace ZodaDerira2
