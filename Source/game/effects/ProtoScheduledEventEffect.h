#pragma once
// What a live event does to the player's simulation when it starts, changes or ends.
//
//     class GiveChipsEffect final : public ProtoScheduledEventEffect {
//     public:
//         static void Describe(DescriptionOf<GiveChipsEffect>& type);      // b.Base<ProtoScheduledEventEffect>()
//         Task<> Execute(IContext& context) override;
#include "content/ProtoObject.h"
#include "game/SimContext.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::Proto {

class ProtoScheduledEventEffect : public ProtoComponent {
public:
    using IContext = ISimContext<MetaSimulation>;

    static void Describe(DescriptionOf<ProtoScheduledEventEffect>& type);

    virtual Task<> Execute(IContext& context) = 0;
};

} // namespace Brackwen::Sim::Proto
