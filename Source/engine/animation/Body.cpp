#include "engine/animation/Body.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"

namespace Qz::Engine {

QZ_COMPONENT(Body, Component, Velocity, Spin, Drag, SpinDrag, HasGravity)

void Body::Update() {
    const float seconds = GetWorld().FrameSeconds();
    if (HasGravity) Velocity = Velocity + cGravity * seconds;
    Velocity = Velocity * std::max(0.0f, 1 - Drag * seconds);
    Spin = Spin * std::max(0.0f, 1 - SpinDrag * seconds);
    if (Velocity != Vec3()) Owner().SetWorldPosition(Owner().WorldPosition() + Velocity * seconds);
    Owner().Place.turn = Owner().Place.turn + Spin * seconds;
}

} // namespace Qz::Engine
