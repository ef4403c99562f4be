#include "BrackwenSim/content/InterpolatedLocString.h"

#include "QzDeferredSim/content/ProtoParsingServices.h"

namespace Brackwen::Sim::Proto {

void InterpolatedLocString::Describe(DescriptionOf<InterpolatedLocString>& type) {
    type.Base<InterpolatedLocStringOf<Object>>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

bool ReadInterpolatedLocString(const JsonNode& json, const Storage& storage, void* at) {
    const std::string* text = json.Value().TryAs<std::string>();
    if (!text) return false;
    json.MarkUsed();
    ProtoParsingServices& services = json.Services();
    const Field& expressionField = *storage.type->FindField("_locExp");
    const auto expression = services.ParseExpression(json.JsonPath(), *text, expressionField.GetType());
    if (!expression) return false;
    const Ref<Object> made = services.CreateProto(*storage.type, json.JsonPath());
    expressionField.Write(*made, expression);
    storage.ref->lead(at, made.Get());
    return true;
}

} // namespace Brackwen::Sim::Proto
