#include "session/delivery/configuration/SafeDictionary.h"

#include "core/helpers/UntypedData.h"
#include "session/delivery/configuration/ConfigJson.h"

namespace Brackwen::Client {

void SafeDictionary::Describe(DescriptionOf<SafeDictionary>&) {}

SafeDictionary SafeDictionary::FromJson(const JsonObject& json) {
    SafeDictionary dictionary;
    for (const auto& [key, value] : json) {
        const bool isTree = value.Is<JsonArray>() || value.Is<JsonObject>();
        dictionary.objects->Add(key, isTree ? Value(value) : Value(ViewOf(value)));
    }
    return dictionary;
}

JsonObject SafeDictionary::ToJson() const {
    JsonObject json;
    for (const auto& [key, value] : *objects)
        json.Set(key, value.Is<JsonValue>() ? value.As<JsonValue>() : WriteJson(value));
    return json;
}

} // namespace Brackwen::Client
