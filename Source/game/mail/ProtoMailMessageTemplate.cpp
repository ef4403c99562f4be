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
    QZ_KEY(ExpiresInExp, "expires_in").Required("Must specify a 'expires_in' expression");
    QZ_KEY(MessageMap, "messages");
    QZ_KEY(ImageExpMap, "images");
    QZ_KEY(BriefViewTemplateExp, "brief_prefab").Required("Must specify a 'brief_prefab' expression");
    QZ_KEY(DetailedViewTemplateExp, "detailed_prefab").Required("Must specify a 'detailed_prefab' expression");
    QZ_KEY(AttachedLoot, "attached_loot").Validated();
}

QZ_CONTENT(ProtoSystemMailTemplate,
           Category("system_mail").Base<ProtoMailMessageTemplate<ISimContext<MetaSimulation>>>())
QZ_CONTENT(ProtoExternalMailTemplate,
           Category("external_mail").Base<ProtoMailMessageTemplate<Mail::ExternalMailContext>>())

} // namespace Brackwen::Sim::Proto
