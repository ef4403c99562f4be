#include "content/compiler/ProtoLocStringCollection.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

void ProtoLocStringCollection::Describe(DescriptionOf<ProtoLocStringCollection>& type) {
    ProtoDescription b(type);
    b.Base<ProtoCollection<InterpolatedLocString>>().Implements<ICustomProtoCollection>();
    b.CustomCollection("strings");
}

Ref<ProtoIdentifiable> ProtoLocStringCollection::TryMakeEntry(const ProtoIDGen&, const JsonNode& json) {
    if (!json.Value().Is<std::string>()) throw InvalidCastException("Expected the JSON value to be a string");
    Ref<InterpolatedLocString> text;
    json.GetValue(text);
    return text;
}

} // namespace Brackwen::Sim::Proto
