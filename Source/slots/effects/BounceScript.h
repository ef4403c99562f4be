#pragma once
// Lets its object come forward, grow for a moment, stay there a while and go back.
//
//     auto* bounce = object.Get<BounceScript>();
//     (bounce ? *bounce : object.Add<BounceScript>()).Bounce(0, 1.5f, {0, 0, -50}, 2);
//     bounce->reset();                                          // immediately
#include "slots/Names.h"

namespace ZodaDerira2 {

class BounceScript final : public Component {
public:
    static void Describe(DescriptionOf<BounceScript>& type);
    void Disabled() override { reset(); }

    void Bounce(int32_t newLayer, float scale, Vec3 offset, float shownTime); // not twice within half a second
    void reset();

private:
    struct Rest {
        Vec3 position;
        Vec2 scale;
        int32_t layer;
    };
    Routine CoBounce(float scale, float shownTime);

    std::optional<Rest> _rest; // where it belongs; only set while it bounces
    RoutineId _bouncing;
    TimeSpan _last = TimeSpan::MinValue;
};

} // namespace ZodaDerira2
