#pragma once
// Makes the names of the framework and the game's engine available without qualification, such as Ref, SceneObject and
// Routine.
//
// Configurations and scripts look up types in the namespaces below: the strategy "SymbolFader" is
// ZodaDerira2::Strategies::SymbolFader, and the model "SpinModelStrategy" is
// ZodaDerira2::ModelStrategies::SpinModelStrategy.
#include "core/logging/QzLogger.h"
#include "engine/frame/World.h"

namespace ZodaDerira2 {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Engine;
using Engine::Ease; // the type, not the namespace Core::Math::Ease

namespace ModelStrategies {}
namespace Strategies {
using namespace ModelStrategies;
}

} // namespace ZodaDerira2
