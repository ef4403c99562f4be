#pragma once
// Brings its object forward, makes it grow for a moment, and restores it after a while.
//
//     auto* bounce = object.Get<BounceScript>();
//     (bounce ? *bounce : object.Add<BounceScript>()).Bounce(0, 1.5f, {0, 0, -50}, 2);
//     bounce->reset();                                          // restores the object immediately
#include "slots/Names.h"

namespace ZodaDerira2 {

class BounceScript final : public Component {
public:
    static void Describe(DescriptionOf<BounceScript>& type);
    void Disabled() override { reset(); }

    // Has no effect if the previous bounce began less than half a second ago and is still running.
    void Bounce(int32_t newLayer, float scale, Vec3 offset, float shownTime);
    void reset();

private:
    struct State {
        Vec3 position;
        Vec2 scale;
        int32_t layer;
    };
    Routine CoBounce(float scale, float shownTime);

    std::optional<State> _original; // only set while the object bounces
    RoutineId _bouncing;
    TimeSpan _lastBounce = TimeSpan::MinValue;
};

} // namespace ZodaDerira2
