#pragma once
// The game's code uses the framework's names unqualified: Ref, Dictionary, ProtoRef, LocalizedString.
namespace Qz::Core::Math {}
namespace Qz::DeferredSim {}

namespace Brackwen {

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::DeferredSim;

// The game's own names are used unqualified, too. The namespaces below exist only because they are part of stored type
// names.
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
