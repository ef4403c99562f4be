#pragma once
// A link to a web page or to a place in the game, with an optional requirement.
//
//     "link": {"uri": "zidor://shop", "requirement": {"exp": "Sim.Player.Level > 3"}}
//
//     if (!_link->UriRequirement || _link->UriRequirement->CheckRequirements(sim)) Open(_link->Uri);
#include "game/ProtoRequirement.h"
#include "game/SimContext.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

class ProtoLink final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLink>& type);

    std::string Uri;
    Ref<ProtoRequirement<ISimContext<MetaSimulation>>> UriRequirement;
};

} // namespace Brackwen::Sim::Proto
