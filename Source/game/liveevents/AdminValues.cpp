#include "game/liveevents/AdminValues.h"

#include "content/ProtoDescription.h"
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Parse.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(AdminValueType, Bool, Number, String)

QZ_CONTENT_PART(AdminBoolValue, QZ_KEY(DefaultValue, "default"))
QZ_CONTENT_PART(AdminNumberValue, QZ_KEY(DefaultValue, "default"), QZ_KEY(MinValue, "min"), QZ_KEY(MaxValue, "max"),
                QZ_KEY(Step, "step"))
QZ_CONTENT_PART(AdminStringValue, QZ_KEY(DefaultValue, "default"))
QZ_CONTENT_PART(AdminSelectValue, QZ_KEY(DefaultValue, "default"), QZ_KEY(Choices, "choices"))
QZ_CONTENT_PART(ProtoAdminData, QZ_KEY(Description, "desc"), QZ_KEY(Bools, "bools"), QZ_KEY(Numbers, "numbers"),
                QZ_KEY(Strings, "strings"), QZ_KEY(Selections, "selections").Validated())

void AdminSelectValue::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (!DefaultValue.empty() && std::ranges::find(Choices, DefaultValue) == Choices.end())
        services.RecordError("Admin selection does not contain default selection '" + DefaultValue +
                             "' in choices array");
}

// A fixed-point number can't store 0.1 exactly. Without rounding, the tools would show 0.09999999962747097.
static double ToJson(FixedPointNumber number) { return Parse<double>(number.ToString("F8", InvariantCulture())); }

JsonObject AdminBoolValue::ToSchedulingJson() const { return {{"type", "bool"}, {"default", DefaultValue}}; }
JsonObject AdminStringValue::ToSchedulingJson() const { return {{"type", "string"}, {"default", DefaultValue}}; }
JsonObject AdminSelectValue::ToSchedulingJson() const {
    return {{"type", "select"}, {"default", DefaultValue}, {"values", JsonArray({Choices.begin(), Choices.end()})}};
}
JsonObject AdminNumberValue::ToSchedulingJson() const {
    JsonObject json{{"type", "number"}, {"default", ToJson(DefaultValue)}};
    for (const auto& [key, limit] : {std::pair("min", MinValue), {"max", MaxValue}, {"step", Step}})
        if (limit) json.Set(key, ToJson(*limit));
    return json;
}

std::optional<AdminValueType> ProtoAdminData::TypeOfValue(const std::string& name) const {
    if (Bools.Contains(name)) return AdminValueType::Bool;
    if (Numbers.Contains(name)) return AdminValueType::Number;
    if (Strings.Contains(name) || Selections.Contains(name)) return AdminValueType::String;
    return {};
}

JsonObject ProtoAdminData::ValuesToSchedulingJson() const {
    JsonObject values;
    const auto write = [&](const auto& named) {
        for (const auto& [name, value] : named) {
            JsonObject entry{{"name", name}};
            for (const auto& [key, setting] : value->ToSchedulingJson()) entry.Set(key, setting);
            values.Set(name, entry);
        }
    };
    write(Bools);
    write(Numbers);
    write(Strings);
    write(Selections);
    return values;
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void AdminValues::Describe(DescriptionOf<AdminValues>& type) {
    using Self = AdminValues;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _bools, _numbers, _strings)
    type.Property("Bools", &Self::Bools);
    type.Property("Numbers", &Self::Numbers);
    type.Property("Strings", &Self::Strings);
}

AdminValues::AdminValues(const ProtoAdminData& admin, const JsonValue& chosen) {
    for (const auto& [name, value] : admin.Bools) _bools[name] = value->DefaultValue;
    for (const auto& [name, value] : admin.Numbers) _numbers[name] = value->DefaultValue;
    for (const auto& [name, value] : admin.Strings) _strings[name] = value->DefaultValue;
    for (const auto& [name, value] : admin.Selections) _strings[name] = value->DefaultValue;
    const JsonObject* values = chosen.TryAs<JsonObject>();
    if (!values) return;
    for (const auto& [name, value] : *values)
        if (const auto type = admin.TypeOfValue(name); !type)
            QzLogger::LogWarning("AdminValues", "The event has no admin value '{0}'", name);
        else if (!value.IsNull())
            Set(name, *type, Json::GetValue<std::string>(*values, name));
}

void AdminValues::Set(const std::string& name, AdminValueType type, const std::string& value) {
    const auto warn = [&](std::string_view kind) {
        QzLogger::LogWarning("AdminValues", "Failed to parse admin value '{0}' for '{1}' as a {2}", value, name, kind);
    };
    switch (type) {
    case AdminValueType::String: _strings[name] = value; break;
    case AdminValueType::Number:
        if (FixedPointNumber number; FixedPointNumber::TryParse(value, number))
            _numbers[name] = number;
        else
            warn("number");
        break;
    case AdminValueType::Bool:
        if (const auto parsed = TryParse<bool>(value))
            _bools[name] = *parsed;
        else
            warn("bool");
        break;
    }
}

} // namespace Brackwen::Sim::Meta
