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

std::optional<bool> Json::ToBool(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Null: return false;
    case JsonKind::Bool: return value.As<bool>();
    case JsonKind::Text: return TryParse<bool>(value.As<std::string>());
    case JsonKind::Integer:
    case JsonKind::Unsigned:
    case JsonKind::Double: return *ToDouble(value) != 0;
    default: return std::nullopt;
    }
}

// Halves go to the even neighbour.
static std::optional<Int128> Round(double number) {
    double whole = std::nearbyint(number);
    return std::abs(whole) <= 0x1p64 ? std::optional<Int128>(static_cast<Int128>(whole)) : std::nullopt;
}

std::optional<Int128> Json::ToInteger(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Null: return 0;
    case JsonKind::Bool: return value.As<bool>();
    case JsonKind::Integer: return value.As<int64_t>();
    case JsonKind::Unsigned: return value.As<uint64_t>();
    case JsonKind::Double: return Round(value.As<double>());
    case JsonKind::Text:
        if (auto number = TryParse<int64_t>(value.As<std::string>())) return *number;
        if (auto number = TryParse<uint64_t>(value.As<std::string>())) return *number;
        return std::nullopt;
    default: return std::nullopt;
    }
}

std::optional<double> Json::ToDouble(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Null: return 0;
    case JsonKind::Bool: return value.As<bool>();
    case JsonKind::Integer: return static_cast<double>(value.As<int64_t>());
    case JsonKind::Unsigned: return static_cast<double>(value.As<uint64_t>());
    case JsonKind::Double: return value.As<double>();
    case JsonKind::Text: return TryParse<double>(value.As<std::string>());
    default: return std::nullopt;
    }
}

std::optional<std::string> Json::ToText(const JsonValue& value) {
    switch (value.Kind()) {
    case JsonKind::Bool: return TextOf(value.As<bool>());
    case JsonKind::Integer: return TextOf(value.As<int64_t>());
    case JsonKind::Unsigned: return TextOf(value.As<uint64_t>());
    case JsonKind::Double: return TextOf(value.As<double>());
    case JsonKind::Text: return value.As<std::string>();
    default: return std::nullopt;
    }
}

// The keys to walk before the last one, which may hold dots. An empty path leads nowhere.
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
