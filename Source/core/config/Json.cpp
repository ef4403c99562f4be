#include "core/config/Json.h"

#include "runtime/Exception.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

#include <cmath>

namespace Qz {

KeyPath KeyPath::FromDotted(std::string_view text) {
    KeyPath path{};
    path.keys = Split(text, '.');
    return path;
}

const JsonValue* Json::Find(const JsonValue& json, const KeyPath& path) {
    if (path.keys.empty()) return nullptr;
    const JsonValue* value = &json;
    for (std::string_view key : path.keys) {
        const JsonObject* object = value->TryAs<JsonObject>();
        value = object ? object->Find(key) : nullptr;
        if (!value) return nullptr;
    }
    return value;
}

bool Json::Read(const JsonValue& value, bool& result) {
    double number;
    if (const std::string* text = value.TryAs<std::string>()) return AssignIfFound(TryParse<bool>(*text), result);
    if (!Read(value, number)) return false;
    result = number != 0;
    return true;
}

bool Json::Read(const JsonValue& value, Int128& result) {
    switch (value.Kind()) {
    case JsonKind::Null: result = 0; return true;
    case JsonKind::Bool: result = value.As<bool>(); return true;
    case JsonKind::Integer: result = value.As<int64_t>(); return true;
    case JsonKind::Unsigned: result = value.As<uint64_t>(); return true;
    case JsonKind::Double: {
        double whole = std::nearbyint(value.As<double>()); // rounds half to even
        if (!(std::abs(whole) <= 0x1p64)) return false;
        result = Int128{static_cast<int64_t>(whole / 4)} * 4 + static_cast<int64_t>(std::fmod(whole, 4));
        return true;
    }
    case JsonKind::Text: {
        const std::string& text = value.As<std::string>();
        return AssignIfFound(TryParse<int64_t>(text), result) || AssignIfFound(TryParse<uint64_t>(text), result);
    }
    default: return false;
    }
}

bool Json::Read(const JsonValue& value, double& result) {
    switch (value.Kind()) {
    case JsonKind::Null: result = 0; return true;
    case JsonKind::Bool: result = value.As<bool>(); return true;
    case JsonKind::Integer: result = static_cast<double>(value.As<int64_t>()); return true;
    case JsonKind::Unsigned: result = static_cast<double>(value.As<uint64_t>()); return true;
    case JsonKind::Double: result = value.As<double>(); return true;
    case JsonKind::Text: return AssignIfFound(TryParse<double>(value.As<std::string>()), result);
    default: return false;
    }
}

bool Json::Read(const JsonValue& value, std::string& result) {
    switch (value.Kind()) {
    case JsonKind::Bool: result = TextOf(value.As<bool>()); return true;
    case JsonKind::Integer: result = TextOf(value.As<int64_t>()); return true;
    case JsonKind::Unsigned: result = TextOf(value.As<uint64_t>()); return true;
    case JsonKind::Double: result = TextOf(value.As<double>()); return true;
    case JsonKind::Text: result = value.As<std::string>(); return true;
    default: return false;
    }
}

template<class T> static bool TryReadAs(const Value& value, JsonValue& result) {
    const Type& type = value.GetType();
    if (&type != &TypeOf<T>() && type.UnderlyingType() != &TypeOf<T>()) return false;
    result = value.As<T>();
    return true;
}

template<class... T> static JsonValue ReadAsOneOf(const Value& value) {
    JsonValue result = JsonObject();
    (TryReadAs<T>(value, result) || ...);
    return result;
}

JsonValue Json::ScalarIn(const Value& value) {
    if (value.IsEmpty()) return nullptr;
    return ReadAsOneOf<bool, int32_t, int64_t, double, std::string, float, uint32_t, uint64_t, int16_t, uint16_t,
                       int8_t, uint8_t, JsonValue>(value);
}

// Splits a path into its last key and the keys before it. The path's last entry may hold several keys, separated by
// dots. Throws if the path is empty.
static std::pair<std::vector<std::string_view>, std::string_view> SplitLast(const KeyPath& path) {
    if (path.keys.empty()) throw IndexOutOfRangeException();
    std::vector<std::string_view> keys(path.keys.begin(), path.keys.end() - 1);
    std::vector<std::string_view> last = Split(path.keys.back(), '.');
    keys.insert(keys.end(), last.begin(), last.end() - 1);
    return {std::move(keys), last.back()};
}

void Json::SetValue(JsonValue& json, const KeyPath& path, JsonValue value) {
    auto [keys, last] = SplitLast(path);
    JsonValue* at = &json;
    for (std::string_view key : keys) {
        if (!at->Is<JsonObject>()) return;
        at = &at->Edit<JsonObject>().Edit(key);
        if (at->IsNull()) *at = JsonObject();
    }
    if (at->Is<JsonObject>()) at->Edit<JsonObject>().Set(last, std::move(value));
}

void Json::RemoveValue(JsonValue& json, const KeyPath& path) {
    auto [keys, last] = SplitLast(path);
    JsonValue* at = &json;
    for (std::string_view key : keys) {
        if ((*at)[key].IsNull()) return;
        at = &at->Edit<JsonObject>().Edit(key);
    }
    if (at->Is<JsonObject>()) at->Edit<JsonObject>().Remove(last);
}

JsonValue Json::ExplodeDottedKeys(const JsonValue& json) {
    const JsonObject* object = json.TryAs<JsonObject>();
    if (!object) return json;
    JsonValue exploded = JsonObject();
    for (const auto& [key, value] : *object) SetValue(exploded, key, ExplodeDottedKeys(value));
    return exploded;
}

} // namespace Qz
