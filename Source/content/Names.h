#pragma once
// The game's code uses the framework's names unqualified: Ref, Dictionary, ProtoRef, LocalizedString.
namespace Qz::Core::Math {}
namespace Qz::DeferredSim {}

namespace Brackwen {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::DeferredSim;

// The names of the rules are used without their namespaces, too. The namespaces below only exist because they are part
// of type names that are stored.
namespace Sim {
namespace Adventures {}
namespace Mail {}
namespace Meta {
namespace Commands {}
using namespace Commands;
} // namespace Meta
namespace Proto {}
namespace Quests {}
namespace Store {}
using namespace Adventures;
using namespace Mail;
using namespace Meta;
using namespace Proto;
using namespace Quests;
using namespace Store;
} // namespace Sim

namespace Client {
using namespace Sim;
}
namespace Server {
using namespace Sim;
}

} // namespace Brackwen
