#pragma once
#include "engine/scene/Component.h"

namespace Qz::Engine {

// The camera on its object sees the world as if there were no fog.
class DisableCameraFog final : public Component {
public:
    static void Describe(DescriptionOf<DisableCameraFog>& type);
};

} // namespace Qz::Engine
