#pragma once
// The game's code uses the framework's names as they are: Ref, Dictionary, ProtoRef, LocalizedString.
namespace Qz::Core::Math {}
namespace Qz::DeferredSim {}

namespace Brackwen {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::DeferredSim;

} // namespace Brackwen
