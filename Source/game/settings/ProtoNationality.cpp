#include "game/settings/ProtoNationality.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

QZ_SERIALIZED_RECORD(Nationality, name, icon)

void ProtoNationality::Describe(DescriptionOf<ProtoNationality>& type) {
    ProtoDescription b(type);
    b.Instance("nationality");
    b.Field("Values", &ProtoNationality::Values).Mark(Serialization::SerializedField());
}

void ProtoNationality::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    Nationality value;
    for (const JsonNode& element : json.GetArrayAsObjects("values")) {
        element.GetValue("name", value.name);
        element.GetValue("icon", value.icon);
        Values.push_back(value);
    }
}

} // namespace Brackwen::Sim::Proto
