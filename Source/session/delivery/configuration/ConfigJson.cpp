#include "session/delivery/configuration/ConfigJson.h"

#include "core/helpers/UntypedData.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"
#include "runtime/types/Describe.h"

#include <algorithm>

namespace Brackwen::Client {

void JsonForm::Describe(DescriptionOf<JsonForm>&) {}

// Visits the fields of the base classes first.
static void ForEachField(const Type& type, const std::function<void(const Field&)>& visit) {
    if (type.Base()) ForEachField(*type.Base(), visit);
    for (const Field& field : type.Fields()) visit(field);
}

void ReadFields(const JsonObject& json, const Place& instance) {
    ForEachField(ValueView(instance).GetType(), [&](const Field& field) {
        const JsonValue* member = json.Find(field.name);
        if (!member) return;
        const auto* form = field.FindMarkup<JsonForm>();
        field.Write(instance, form && form->Read ? form->Read(*member) : ReadJson(*member, field.GetType()));
    });
}

JsonObject WriteFields(const ValueView& instance, bool withDefaults) {
    JsonObject json;
    ForEachField(instance.GetType(), [&](const Field& field) {
        const Value value = field.Read(instance);
        if (!withDefaults && value == field.GetType().Zero()) return;
        const auto* form = field.FindMarkup<JsonForm>();
        json.Set(field.name, form && form->Write ? form->Write(value) : WriteJson(value, withDefaults));
    });
    return json;
}

static Value ReadEnumerator(const std::string& name, const Type& type) {
    const auto found = std::ranges::find(type.Enumerators(), name, &Enumerator::name);
    if (found == type.Enumerators().end()) throw FormatException(Format("{0} isn't one of {1}.", name, type.Name()));
    return Value(ValueView(type, &found->value));
}

Value ReadJson(const JsonValue& json, const Type& type) {
    if (json.IsNull()) return type.Zero();
    switch (type.Kind()) {
    case TypeKind::Enumeration: return ReadEnumerator(json.As<std::string>(), type);
    case TypeKind::Record:
    case TypeKind::Class: {
        Value object = type.New();
        ReadFields(json.As<JsonObject>(), object);
        return object;
    }
    default: return ConvertScalar(ViewOf(json), type);
    }
}

JsonValue WriteJson(const ValueView& value, bool withDefaults) {
    if (value.IsEmpty()) return {};
    const Type& type = value.GetType();
    switch (type.Kind()) {
    case TypeKind::Record:
    case TypeKind::Class: return WriteFields(value, withDefaults);
    case TypeKind::Enumeration: return TextOf(value);
    default: break;
    }
    if (value.Is<bool>()) return value.As<bool>();
    if (value.Is<std::string>()) return value.As<std::string>();
    if (value.Is<float>()) return Parse<double>(TextOf(value)); // writes 0.1 instead of 0.10000000149011612
    if (value.Is<double>() || value.Is<Decimal>()) return ConvertTo<double>(value);
    return IsNumericType(type) ? JsonValue(ConvertTo<int64_t>(value)) : JsonValue(TextOf(value));
}

} // namespace Brackwen::Client
