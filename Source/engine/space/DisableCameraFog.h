#pragma once
#include "engine/scene/Component.h"

namespace Qz::Engine {

// Disables the fog for the camera on the same object.
class DisableCameraFog final : public Component {
public:
    static void Describe(DescriptionOf<DisableCameraFog>& type);
};

} // namespace Qz::Engine
