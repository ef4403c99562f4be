#pragma once
// Makes the names of the framework and the game engine, such as Ref and SceneObject, available in the loyalty store.
#include "core/logging/QzLogger.h"
#include "engine/frame/World.h"

namespace Orvenna {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Engine;

} // namespace Orvenna
