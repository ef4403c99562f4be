#pragma once
// What stands below it is seen, and tapped, only inside its rectangle.
#include "engine/scene/Component.h"

namespace Qz::Engine {

class Mask : public Component {
public:
    static void Describe(DescriptionOf<Mask>& type);
    float _radius = 0; // of its corners
};

} // namespace Qz::Engine
