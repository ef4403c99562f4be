#pragma once
// Converts described classes and records to and from JSON. Each field is stored in a member with the same name.
//
//     ReadFields(JsonValue::Parse(R"({"Title": "Shop", "Colors": ["#FF0000FF"]})").As<JsonObject>(), *config);
//
// Numbers, strings, enumerations, and records and classes made of these are supported by default. A field with another
// JSON format needs a JsonForm as markup (JsonForms.h):
//
//     type.Field("Tags", &ShopConfig::Tags).Mark(ArrayToHashSetSerializer<std::string>());
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Members.h"

namespace Brackwen::Client {

struct JsonForm {
    static void Describe(DescriptionOf<JsonForm>& type);

    Value (*Read)(const JsonValue& json) = nullptr; // null if the form only affects writing
    JsonValue (*Write)(const ValueView& value) = nullptr;
};

// Ignores members without a field. Fields without a member keep their values.
void ReadFields(const JsonObject& json, const Place& instance);
// If `withDefaults` is false, omits fields that are zero, false or empty, including those in nested objects.
JsonObject WriteFields(const ValueView& instance, bool withDefaults = true);

Value ReadJson(const JsonValue& json, const Type& type);
JsonValue WriteJson(const ValueView& value, bool withDefaults = true);

} // namespace Brackwen::Client
