#include "game/zidor/content/ZidorAwards.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoZidorAward, Category("zidor_awards"), QZ_KEY(Name, "name"), QZ_KEY(Description, "description"),
           QZ_KEY(Award, "award").Validated())

void IZidorRoundelRequirementContext::Describe(DescriptionOf<IZidorRoundelRequirementContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Property("ZidorRoom", &IZidorRoundelRequirementContext::ZidorRoom);
}

ZidorRoundelRequirementContext::ZidorRoundelRequirementContext(Ref<MetaSimulation> sim, Ref<ProtoZidorRoom> room)
    : _sim(std::move(sim)), _room(std::move(room)) {}
ZidorRoundelRequirementContext::~ZidorRoundelRequirementContext() = default;
Ref<MetaSimulation> ZidorRoundelRequirementContext::Sim() const { return _sim; }
Ref<ProtoZidorRoom> ZidorRoundelRequirementContext::ZidorRoom() const { return _room; }
void ZidorRoundelRequirementContext::Describe(DescriptionOf<ZidorRoundelRequirementContext>& type) {
    type.Implements<IZidorRoundelRequirementContext>();
}

QZ_CONTENT(ProtoZidorRoundel, Category("roundel_data"), QZ_KEY(ZidorDescription, "zidor_description"),
           QZ_KEY(AwardDescription, "award_description"), QZ_KEY(PriorityOrder, "priority_order"),
           QZ_KEY(ZidorIconTemplate, "zidor_icon_prefab"), QZ_KEY(AwardIconTemplate, "award_icon_prefab"),
           QZ_KEY(Requirements, "requirements").Validated())

int32_t ProtoZidorRoundel::CompareTo(const ProtoZidorRoundel* other) const {
    if (!other) return -1;
    return PriorityOrder < other->PriorityOrder ? -1 : PriorityOrder > other->PriorityOrder;
}

void ProtoPayTablePage::Describe(DescriptionOf<ProtoPayTablePage>& type) {
    using Self = ProtoPayTablePage;
    ProtoDescription b(type);
    b.Category("paytable_pages");
    QZ_KEY(PageTemplate, "prefab");
    QZ_EACH(QZ_SERIALIZED_FIELD, TextFields, ImageFields)
}
void ProtoPayTablePage::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadAllEntries(json.GetChild("text_fields"), TextFields);
    ReadAllEntries(json.GetChild("image_fields"), ImageFields);
}

QZ_CONTENT(ProtoPayTable, Category("pay_table_pages"))

} // namespace Brackwen::Sim::Proto
