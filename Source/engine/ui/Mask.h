#pragma once
// Clips everything below its object to the object's rectangle. Parts outside the rectangle are invisible, and can't be
// tapped.
#include "engine/scene/Component.h"

namespace Qz::Engine {

class Mask : public Component {
public:
    static void Describe(DescriptionOf<Mask>& type);
    float _radius = 0; // radius of the rounded corners
};

} // namespace Qz::Engine
