#include "game/loot/ProtoLoadingTips.h"

#include "game/MetaSimulation.h"
#include "game/loot/ProtoRandomTable.h"

namespace Brackwen::Sim::Proto {

void ILoadingTipContext::Describe(DescriptionOf<ILoadingTipContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Implements<IRandomContext>();
}

void ProtoLoadingTipMessage::Describe(DescriptionOf<ProtoLoadingTipMessage>& type) {
    ProtoDescription b(type);
    QZ_KEY(Message, "message").Translated();
}

void ProtoLoadingTips::Describe(DescriptionOf<ProtoLoadingTips>& type) {
    ProtoDescription b(type);
    b.Instance("loading_tip_config");
    QZ_KEY(MetaTips, "meta_tips").Validated();
}

} // namespace Brackwen::Sim::Proto
