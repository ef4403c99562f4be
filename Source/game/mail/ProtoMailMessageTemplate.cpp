#include "game/mail/ProtoMailMessageTemplate.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void AnyProtoMailMessageTemplate::Describe(DescriptionOf<AnyProtoMailMessageTemplate>& type) {
    ProtoDescription b(type);
    b.Ignored();
    KEY(ExpiresInExp, "expires_in").Required("Must specify a 'expires_in' expression");
    KEY(MessageMap, "messages");
    KEY(ImageExpMap, "images");
    KEY(BriefViewTemplateExp, "brief_prefab").Required("Must specify a 'brief_prefab' expression");
    KEY(DetailedViewTemplateExp, "detailed_prefab").Required("Must specify a 'detailed_prefab' expression");
    KEY(AttachedLoot, "attached_loot");
}

CONTENT(ProtoSystemMailTemplate, Category("system_mail").Base<ProtoMailMessageTemplate<ISimContext<MetaSimulation>>>())

} // namespace Brackwen::Sim::Proto
