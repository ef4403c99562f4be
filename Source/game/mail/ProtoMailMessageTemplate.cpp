#include "game/mail/ProtoMailMessageTemplate.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Mail {

void ExternalMailContext::Describe(DescriptionOf<ExternalMailContext>& type) {
    type.Field("RawJSON", &ExternalMailContext::RawJSON);
}

} // namespace Brackwen::Sim::Mail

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
CONTENT(ProtoExternalMailTemplate,
        Category("external_mail").Base<ProtoMailMessageTemplate<Mail::ExternalMailContext>>())

} // namespace Brackwen::Sim::Proto
