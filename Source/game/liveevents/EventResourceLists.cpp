#include "game/liveevents/EventResourceLists.h"

#include "content/ProtoDescription.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

void ProtoEventResourceList::Describe(DescriptionOf<ProtoEventResourceList>& type) {
    using Self = ProtoEventResourceList;
    ProtoDescription b(type);
    b.Instance("event_resources");
    QZ_EACH(QZ_SERIALIZED_FIELD, _resources)
}

void ProtoEventResourceList::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    if (!json.GetValue(_resources))
        throw InvalidOperationException(std::string(json.Name()) + " must be an array of resources");
}

void ProtoEventResourceAnimList::Describe(DescriptionOf<ProtoEventResourceAnimList>& type) {
    ProtoDescription b(type);
    b.Base<ProtoEventResourceList>();
    b.Instance("event_resources_anim");
}

} // namespace Brackwen::Sim::Proto
