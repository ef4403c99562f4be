#pragma once
// Typed access to JSON trees by key or key path.
//
//     int level = Json::GetValue<int>(reply, "level", 1);                       // 1 if absent or not a number
//     std::string city = Json::GetValue<std::string>(reply, {"home", "city"});
//     if (auto ids = Json::GetValueAsList<int64_t>(reply, "ids")) …             // empty if there is no list
//     Json::SetValue(state, "home.city", "Riga");                               // creates intermediate objects
//
// Scalars are converted: the string "42", true and 41.7 can all be read as an integer, and null reads as 0 or false
// (Json.cpp has the rules). Any value except null can be read as a JsonValue. Read a std::optional<std::string> to
// distinguish a missing string from an empty one.
#include "runtime/json/JsonValue.h"
#include "runtime/numbers/Checked.h"
#include "runtime/types/Array.h"
#include "runtime/types/Value.h"

#include <optional>

namespace Qz {

// The keys that lead to a value, from the outermost object inwards. A KeyPath doesn't copy the caller's strings, so
// they must outlive it.
class KeyPath {
public:
    template<std::convertible_to<std::string_view> T> KeyPath(const T& key) : keys{std::string_view(key)} {}
    KeyPath(std::initializer_list<std::string_view> keys) : keys(keys) {}
    static KeyPath FromDotted(std::string_view text);

    std::vector<std::string_view> keys;
};

// The type that GetValueAsDictionary<T> returns: a JsonObject for JsonValue, otherwise a Dictionary.
template<class T> struct JsonMapOf {
    using Type = Dictionary<std::string, T>;
};
template<> struct JsonMapOf<JsonValue> {
    using Type = JsonObject;
};
template<class T> using JsonMap = typename JsonMapOf<T>::Type;

// Named values of any type.
using ValueMap = Dictionary<std::string, Value>;

class Json {
public:
    // Reads `value` as a T. If that is impossible, returns false and sets `result` to T().
    template<class T> static bool TryConvert(const JsonValue& value, T& result) {
        result = T();
        if constexpr (std::same_as<T, JsonValue>) {
            result = value;
            return !value.IsNull();
        } else if constexpr (std::same_as<T, bool> || std::same_as<T, double> || std::same_as<T, std::string>) {
            return Read(value, result);
        } else if constexpr (std::floating_point<T>) {
            return TryConvertVia<double>(value, result);
        } else if constexpr (std::same_as<T, std::optional<std::string>>) {
            return TryConvertVia<std::string>(value, result);
        } else if constexpr (std::is_enum_v<T>) {
            return TryConvertVia<std::underlying_type_t<T>>(value, result);
        } else if constexpr (std::integral<T>) {
            Int128 number;
            if (!Read(value, number) || number != static_cast<T>(number)) return false;
            result = static_cast<T>(number);
            return true;
        } else if constexpr (Detail::cIsOptional<T>) {
            return AssignIfFound(value.TryAs<typename T::value_type>(), result);
        } else {
            return AssignIfFound(value.TryAs<T>(), result);
        }
    }
    // Reads `value` as a T if it holds a T or a scalar that converts to a T.
    template<class T> static bool TryConvert(const Value& value, T& result) {
        using Exact = typename Unwrapped<T>::Type;
        result = T();
        if (value.Is<Exact>())
            result = value.As<Exact>();
        else if constexpr (std::is_scalar_v<T> || std::same_as<Exact, std::string>)
            return TryConvert(ScalarIn(value), result);
        else
            return false;
        return true;
    }

    template<class T> static bool TryGetValue(const JsonValue& json, const KeyPath& path, T& result) {
        return TryConvertFound(Find(json, path), result);
    }
    template<class T> static bool TryGetValue(const ValueMap& map, std::string_view key, T& result) {
        return TryConvertFound(map.Find(key), result);
    }
    template<class T> static T GetValue(const JsonValue& json, const KeyPath& path, T defaultValue = T()) {
        T value;
        return TryGetValue(json, path, value) ? value : defaultValue;
    }
    template<class T> static T GetValue(const ValueMap& map, std::string_view key, T defaultValue = T()) {
        T value;
        return TryGetValue(map, key, value) ? value : defaultValue;
    }

    // T is one of the types that JsonValue::As supports. Elements aren't converted: an element of another type throws
    // InvalidCastException.
    template<class T>
    static std::optional<JsonMap<T>> GetValueAsDictionary(const JsonValue& json, const KeyPath& path) {
        const JsonObject* object = FindAs<JsonObject>(json, path);
        if (!object) return std::nullopt;
        if constexpr (std::same_as<T, JsonValue>)
            return *object;
        else {
            JsonMap<T> result;
            for (const auto& [key, value] : *object) result.Add(key, Cast<T>(value));
            return result;
        }
    }
    template<class T> static std::optional<std::vector<T>> GetValueAsList(const JsonValue& json, const KeyPath& path) {
        return ReadItems<std::vector<T>>(json, path);
    }
    template<class T> static std::optional<Array<T>> GetValueAsArray(const JsonValue& json, const KeyPath& path) {
        return ReadItems<Array<T>>(json, path);
    }

    // The last key may be a dotted path. If the path leads through a value that isn't an object, nothing happens.
    static void SetValue(JsonValue& json, const KeyPath& path, JsonValue value);
    static void RemoveValue(JsonValue& json, const KeyPath& path);

    // Returns a copy of the tree in which keys such as "a.b" are expanded into nested objects. Objects in arrays aren't
    // expanded.
    static JsonValue ExplodeDottedKeys(const JsonValue& json);

private:
    static const JsonValue* Find(const JsonValue& json, const KeyPath& path);
    template<class T> static const T* FindAs(const JsonValue& json, const KeyPath& path) {
        const JsonValue* value = Find(json, path);
        return value ? value->TryAs<T>() : nullptr;
    }

    static bool Read(const JsonValue& value, bool& result);
    static bool Read(const JsonValue& value, Int128& result);
    static bool Read(const JsonValue& value, double& result);
    static bool Read(const JsonValue& value, std::string& result);
    template<class Between, class T> static bool TryConvertVia(const JsonValue& value, T& result) {
        Between between;
        if (!TryConvert(value, between)) return false;
        result = static_cast<T>(between);
        return true;
    }
    // Returns the number, boolean, string or JSON in `value`, or null if it is empty. For any other type, returns an
    // empty object, because no scalar can be read from one.
    static JsonValue ScalarIn(const Value& value);

    template<class T> struct Unwrapped {
        using Type = T;
    };
    template<class T> struct Unwrapped<std::optional<T>> {
        using Type = T;
    };

    template<class Found, class T> static bool AssignIfFound(const Found& found, T& result) {
        if (found) result = *found;
        return static_cast<bool>(found);
    }
    template<class Found, class T> static bool TryConvertFound(const Found* found, T& result) {
        if (found) return TryConvert(*found, result);
        result = T();
        return false;
    }

    // Null reads as an empty string, list or object.
    template<class T> static T Cast(const JsonValue& value) {
        if constexpr (std::same_as<T, JsonValue>)
            return value;
        else if (!std::is_scalar_v<T> && value.IsNull())
            return T();
        else
            return value.As<T>();
    }

    template<class List> static std::optional<List> ReadItems(const JsonValue& json, const KeyPath& path) {
        const JsonArray* items = FindAs<JsonArray>(json, path);
        if (!items) return std::nullopt;
        List result;
        result.reserve(items->Count());
        for (const JsonValue& item : *items) result.push_back(Cast<typename List::value_type>(item));
        return result;
    }
};

} // namespace Qz
