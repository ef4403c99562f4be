#pragma once
// Reads the fields of a described class or record from the members of a JSON object with the same names, and writes
// them.
//
//     ReadFields(JsonValue::Parse(R"({"Title": "Shop", "Colors": ["#FF0000FF"]})").As<JsonObject>(), *config);
//
// Numbers, texts, enumerations, and records and classes made of these need nothing else. A field with any other form is
// marked with it (JsonForms.h):
//
//     type.Field("Tags", &ShopConfig::Tags).Mark(ArrayToHashSetSerializer<std::string>());
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Members.h"

namespace Brackwen::Client {

struct JsonForm {
    static void Describe(DescriptionOf<JsonForm>& type);

    Value (*Read)(const JsonValue& json) = nullptr; // null if the form only changes how the field is written
    JsonValue (*Write)(const ValueView& value) = nullptr;
};

// Members without a field are ignored, and fields without a member keep their values.
void ReadFields(const JsonObject& json, const Place& instance);
// Without defaults, fields that are zero, false or empty are left out, also in nested objects.
JsonObject WriteFields(const ValueView& instance, bool withDefaults = true);

Value ReadJson(const JsonValue& json, const Type& type);
JsonValue WriteJson(const ValueView& value, bool withDefaults = true);

} // namespace Brackwen::Client
