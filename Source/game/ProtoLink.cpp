#include "game/ProtoLink.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void ProtoLink::Describe(DescriptionOf<ProtoLink>& type) {
    ProtoDescription b(type);
    QZ_KEY(Uri, "uri");
    QZ_KEY(UriRequirement, "requirement").Validated();
}

} // namespace Brackwen::Sim::Proto
