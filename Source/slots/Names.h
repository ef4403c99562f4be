#pragma once
// The slot engine uses the names of the framework and of the game's engine as they are: Ref, SceneObject, Routine.
//
// The names of its own namespaces matter to configurations and scripts: a strategy "SymbolFader" is
// ZodaDerira2::Strategies::SymbolFader, a model "SpinModelStrategy" ZodaDerira2::ModelStrategies::SpinModelStrategy.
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
