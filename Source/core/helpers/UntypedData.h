#pragma once
// Reads maps whose values may be of any type: JSON objects, and dictionaries from strings to Values.
//
//     auto level = GetAndConvert<int32_t>(reply, "level");                 // also from "5" and 5.0; throws if absent
//     auto size = GetAndConvertNested<int64_t>(config, "cache/size", 1000);
//     if (auto name = TryGetValueAs<std::string>(reply, "name")) …         // empty if absent or not convertible
//     auto id = GetOrDefaultAs<int64_t>(reply, "id", -1);                  // -1 unless the value is an int64_t
//
// Values are converted as in ValueConversion.h. Numbers in JSON trees are int64_t, uint64_t or double.
#include "core/helpers/ValueConversion.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Array.h"

namespace Qz::Core {

ValueView ViewOf(const JsonValue& value);
inline ValueView ViewOf(const Value& value) { return value; }

[[noreturn]] void RaiseMissingKey(std::string_view key); // "dictionary does not contain key: …"

template<class T, class Map> T GetAndConvert(const Map& map, std::string_view key) {
    const auto* value = map.Find(key);
    if (!value) RaiseMissingKey(key);
    return ConvertTo<T>(ViewOf(*value));
}
template<class T, class Map> T GetAndConvert(const Map& map, std::string_view key, std::type_identity_t<T> otherwise) {
    const auto* value = map.Find(key);
    return value ? ConvertTo<T>(ViewOf(*value)) : std::move(otherwise);
}

// Follows a path of keys such as "a/b/c", and returns the map that should contain the last key. Throws if a map on the
// path is missing.
template<class Map> const Map& IterateNested(const Map& map, std::string_view path, std::string_view& lastKey) {
    const Map* at = &map;
    for (size_t end; (end = path.find('/')) != path.npos; path.remove_prefix(end + 1)) {
        const auto* next = at->Find(path.substr(0, end));
        if (!next) RaiseMissingKey(path.substr(0, end));
        at = &ViewOf(*next).template As<Map>();
    }
    lastKey = path;
    return *at;
}
// Returns `otherwise` only if the last key is missing. Throws if a map on the path to it is missing.
template<class T, class Map, class... Otherwise>
T GetAndConvertNested(const Map& map, std::string_view path, Otherwise&&... otherwise) {
    std::string_view lastKey;
    const Map& last = IterateNested(map, path, lastKey);
    return GetAndConvert<T>(last, lastKey, std::forward<Otherwise>(otherwise)...);
}

template<class T, class Map> std::optional<T> TryGetValueAs(const Map& map, std::string_view key) {
    const auto* value = map.Find(key);
    if (!value) return std::nullopt;
    try {
        return ConvertTo<T>(ViewOf(*value));
    } catch (const Exception&) {
        return std::nullopt;
    }
}

template<class T, class Map>
T GetOrDefaultAs(const Map& map, std::string_view key, std::type_identity_t<T> otherwise = {}) {
    const auto* value = map.Find(key);
    return value && ViewOf(*value).template Is<T>() ? ViewOf(*value).template As<T>() : std::move(otherwise);
}

// Returns the parameter of an action, or the first of several parameters, if it is a T.
template<class T> std::optional<T> TryGet(const ValueView& parameter) {
    if (parameter.Is<Array<Value>>()) {
        const auto& parameters = parameter.As<Array<Value>>();
        if (parameters.empty()) throw IndexOutOfRangeException();
        if (parameters[0].Is<T>()) return parameters[0].As<T>();
    }
    return parameter.Is<T>() ? std::optional<T>(parameter.As<T>()) : std::nullopt;
}

// Whether two trees hold the same data. The order of keys is ignored, and 1 equals 1.0.
bool DataEquivalent(const JsonObject& left, const JsonObject& right);

} // namespace Qz::Core
