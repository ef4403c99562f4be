#pragma once
// A Mask limits everything below it in the tree to its rectangle: what is outside is invisible, and can't be tapped.
#include "engine/scene/Component.h"

namespace Qz::Engine {

class Mask : public Component {
public:
    static void Describe(DescriptionOf<Mask>& type);
    float _radius = 0; // rounds its corners
};

} // namespace Qz::Engine
