#pragma once
// Everything below it in the tree is only visible, and can only be tapped, inside its rectangle.
#include "engine/scene/Component.h"

namespace Qz::Engine {

class Mask : public Component {
public:
    static void Describe(DescriptionOf<Mask>& type);
    float _radius = 0; // rounds its corners
};

} // namespace Qz::Engine
