#pragma once
#include "engine/scene/Component.h"

namespace Qz::Engine {

// Removes the fog from the picture of the camera on the same object.
class DisableCameraFog final : public Component {
public:
    static void Describe(DescriptionOf<DisableCameraFog>& type);
};

} // namespace Qz::Engine
