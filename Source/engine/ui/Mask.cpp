#include "engine/ui/Mask.h"

#include "engine/ui/DescribeComponent.h"

namespace Qz::Engine {

QZ_COMPONENT(Mask, Component, _radius)

} // namespace Qz::Engine
