#pragma once
// The game's code uses the framework's names as they are: Ref, Dictionary, ProtoRef, LocalizedString.
namespace Qz::Core::Math {}
namespace Qz::DeferredSim {}

namespace Brackwen {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::DeferredSim;

// The names of the player's meta game are used without their namespaces, too.
namespace Sim {
namespace Meta {
namespace Commands {}
using namespace Commands;
} // namespace Meta
using namespace Meta;
} // namespace Sim

} // namespace Brackwen
