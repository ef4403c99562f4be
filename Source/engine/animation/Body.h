#pragma once
// Moves its object by simple physics. To push the object, change its velocity or spin.
//
//     {"type": "Body", "Velocity": [200, 700, 0], "Spin": [0, 0, 360], "Drag": 0.5, "HasGravity": true}
//
//     body.Velocity = body.Velocity + Vec3{0, 300, 0};          // kicks the object upwards
//     if (!FindOverlapping(*collider).empty()) …                // detects collisions; see render/Collider.h
//
// Velocity is in world coordinates. Spin is relative to the object's parent. Flat objects move in x and y, and turn
// about z.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

class Body final : public Component {
public:
    static constexpr Vec3 cGravity{0, -981, 0}; // units per second squared

    static void Describe(DescriptionOf<Body>& type);
    Vec3 Velocity, Spin;          // units and degrees per second
    float Drag = 0, SpinDrag = 0; // each second, the speed is multiplied by about exp(-Drag)
    bool HasGravity = false;

    void Update() override;
    int32_t UpdateOrder() const override { return -1; } // runs first, so that other components see the new position
};

} // namespace Qz::Engine
