#pragma once
// Typed reads, writes and removals in JSON trees, by key or key path.
//
//     int level = Json::GetValue<int>(reply, "level", 1);                       // 1 when absent, or no number
//     std::string city = Json::GetValue<std::string>(reply, {"home", "city"});
//     if (auto ids = Json::GetValueAsList<int64_t>(reply, "ids")) …             // none when there is no list
//     Json::SetValue(state, "home.city", "Riga");                               // makes the objects on the way
//
// Scalars are converted: a text "42", true and 41.7 all do for an integer, and null reads as 0 or false (Json.cpp has
// the rules). JsonValue stands for any value but null; std::optional<std::string> tells an absent text from an empty
// one.
#include "runtime/json/JsonValue.h"
#include "runtime/numbers/Checked.h"
#include "runtime/text/Text.h"
#include "runtime/types/Array.h"

#include <limits>
#include <optional>

namespace Qz {

// The keys from the outside in. They are looked at, not copied.
class KeyPath {
public:
    template<std::convertible_to<std::string_view> T> KeyPath(const T& key) : keys{std::string_view(key)} {}
    KeyPath(std::initializer_list<std::string_view> keys) : keys(keys) {}
    static KeyPath FromDotted(std::string_view text);

    std::vector<std::string_view> keys;
};

// What reading a map gives: an object where its values may be anything.
template<class T> struct JsonMapOf {
    using Type = Dictionary<std::string, T>;
};
template<> struct JsonMapOf<JsonValue> {
    using Type = JsonObject;
};
template<class T> using JsonMap = typename JsonMapOf<T>::Type;

class Json {
public:
    template<class T> static bool TryConvert(const JsonValue& value, T& result) {
        return Take(Convert<T>(value), result);
    }

    template<class T> static bool TryGetValue(const JsonValue& json, const KeyPath& path, T& result) {
        const JsonValue* value = Find(json, path);
        return Take(value ? Convert<T>(*value) : std::nullopt, result);
    }
    template<class T> static T GetValue(const JsonValue& json, const KeyPath& path, T defaultValue = T()) {
        const JsonValue* value = Find(json, path);
        return value ? Convert<T>(*value).value_or(std::move(defaultValue)) : defaultValue;
    }

    // T is one of the types that a JsonValue can be asked for. Nothing is converted here: a value of another type
    // raises InvalidCastException.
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

    // Dots in the last key separate further keys. Nothing happens where the path leads through a value that is no
    // object.
    static void SetValue(JsonValue& json, const KeyPath& path, JsonValue value);
    static void RemoveValue(JsonValue& json, const KeyPath& path);

    // The same tree with keys such as "a.b" opened up into nested objects; what is in arrays stays as it is.
    static JsonValue ExplodeDottedKeys(const JsonValue& json);

private:
    static const JsonValue* Find(const JsonValue& json, const KeyPath& path);
    template<class T> static const T* FindAs(const JsonValue& json, const KeyPath& path) {
        const JsonValue* value = Find(json, path);
        return value ? value->TryAs<T>() : nullptr;
    }

    static std::optional<bool> ToBool(const JsonValue& value);
    static std::optional<Int128> ToInteger(const JsonValue& value);
    static std::optional<double> ToDouble(const JsonValue& value);
    static std::optional<std::string> ToText(const JsonValue& value);

    template<class T> static std::optional<T> Copied(const T* value) {
        return value ? std::optional<T>(*value) : std::nullopt;
    }

    template<class T> static std::optional<T> Convert(const JsonValue& value) {
        if constexpr (std::same_as<T, JsonValue>)
            return value.IsNull() ? std::nullopt : std::optional(value);
        else if constexpr (std::same_as<T, bool>)
            return ToBool(value);
        else if constexpr (std::same_as<T, std::string>)
            return ToText(value);
        else if constexpr (std::floating_point<T>)
            return ToDouble(value);
        else if constexpr (std::is_enum_v<T>) {
            std::optional<std::underlying_type_t<T>> number = Convert<std::underlying_type_t<T>>(value);
            return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else if constexpr (std::integral<T>) {
            std::optional<Int128> number = ToInteger(value);
            bool fits = number && *number >= std::numeric_limits<T>::min() && *number <= std::numeric_limits<T>::max();
            return fits ? std::optional(static_cast<T>(*number)) : std::nullopt;
        } else if constexpr (std::same_as<T, std::optional<std::string>>) {
            std::optional<std::string> text = ToText(value);
            return text ? std::optional(std::move(text)) : std::nullopt;
        } else if constexpr (Detail::cIsOptional<T>) {
            const auto* exact = value.TryAs<typename T::value_type>();
            return exact ? std::optional(T(*exact)) : std::nullopt;
        } else
            return Copied(value.TryAs<T>());
    }

    template<class T> static bool Take(std::optional<T> converted, T& result) {
        result = converted ? std::move(*converted) : T();
        return converted.has_value();
    }

    // Null passes for what can be missing.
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
