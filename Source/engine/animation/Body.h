#pragma once
// Moves its object freely, like a thrown coin. To push it, change its velocity or spin.
//
//     {"type": "Body", "Velocity": [200, 700, 0], "Spin": [0, 0, 360], "Drag": 0.5, "HasGravity": true}
//
//     body.Velocity = body.Velocity + Vec3{0, 300, 0};          // a kick
//     if (!Overlapping(*collider).empty()) …                    // what it meets: render/Collider.h
//
// Everything is measured in the world's coordinates. Flat objects move in x and y, and turn about z.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

class Body final : public Component {
public:
    static constexpr Vec3 cGravity{0, -981, 0}; // units per second squared

    static void Describe(DescriptionOf<Body>& type);
    Vec3 Velocity, Spin;          // units and degrees a second
    float Drag = 0, SpinDrag = 0; // in a second, the speed is multiplied by about exp(-Drag)
    bool HasGravity = false;

    void Update() override;
    int32_t UpdateOrder() const override { return -1; } // first, so that other components see the new position
};

} // namespace Qz::Engine
