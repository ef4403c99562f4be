#pragma once
// The loyalty store uses the names of the framework and of the game's engine as they are: Ref, SceneObject, Task.
#include "core/logging/QzLogger.h"
#include "engine/frame/World.h"

namespace Orvenna {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Engine;

} // namespace Orvenna
