#pragma once
// JSON formats for configuration fields that differ from the default format (ConfigJson.h):
//
//     type.Field("Tags", &ShopConfig::Tags).Mark(ArrayToHashSetSerializer<std::string>());          // ["new", "sale"]
//     type.Field("Prices", &ShopConfig::Prices).Mark(KeyValueArrayToDictionarySerializer<int32_t, Ref<Price>>());
//     type.Field("Items", &ShopConfig::Items).Mark(IdArrayToDictionarySerializer<Ref<Item>>());     // by their JsonId
//     type.Field("Background", &ShopConfig::Background).Mark(ColorSerializer());                    // "#RRGGBBAA"
//
// Reading throws if the JSON has a different format. No program uses this header yet.
#include "engine/math/Vectors.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "session/delivery/configuration/ConfigJson.h"

namespace Brackwen::Client {

namespace JsonForms {

template<class T> T Read(const JsonValue& json) { return ReadJson(json, TypeOf<T>()).template As<T>(); }
template<class T> JsonValue Write(const T& value) { return WriteJson(ValueView::Of(value)); }
template<class T> JsonValue WriteObject(const T& object) { // omits null, zero, false and empty fields
    return WriteJson(ValueView::Of(object), false).template As<JsonObject>();
}

template<class T> auto& Dereference(T& item) {
    if constexpr (requires { *item; })
        return *item;
    else
        return item;
}

} // namespace JsonForms

template<class T> JsonForm ArrayToHashSetSerializer() {
    return {[](const JsonValue& json) {
                HashSet<T> set;
                for (const JsonValue& item : json.As<JsonArray>()) set.Add(JsonForms::Read<T>(item));
                return Value(set);
            },
            [](const ValueView& value) {
                JsonArray items;
                for (const T& item : value.As<HashSet<T>>()) items.Add(JsonForms::Write(item));
                return JsonValue(items);
            }};
}

// Stores a dictionary as [{"Key": 5, "Value": {…}}].
template<class K, class V> JsonForm KeyValueArrayToDictionarySerializer() {
    return {[](const JsonValue& json) {
                Dictionary<K, V> map;
                for (const JsonValue& pair : json.As<JsonArray>())
                    map.Add(JsonForms::Read<K>(pair["Key"]), JsonForms::Read<V>(pair["Value"]));
                return Value(map);
            },
            [](const ValueView& value) {
                JsonArray pairs;
                for (const auto& [key, item] : value.As<Dictionary<K, V>>())
                    pairs.Add(JsonObject{{"Key", JsonForms::Write(key)}, {"Value", JsonForms::WriteObject(item)}});
                return JsonValue(pairs);
            }};
}

// Stores a dictionary as [{"JsonId": "purse", …}]. An item's JsonId field is empty while it is in the dictionary.
template<class T> JsonForm IdArrayToDictionarySerializer() {
    return {[](const JsonValue& json) {
                Dictionary<std::string, T> map;
                for (const JsonValue& element : json.As<JsonArray>()) {
                    T item = JsonForms::Read<T>(element);
                    const std::string id = std::exchange(JsonForms::Dereference(item).JsonId, {});
                    if (!map.TryAdd(id, item))
                        throw ArgumentException("Key " + id + " already exists in the dictionary.");
                }
                return Value(map);
            },
            [](const ValueView& value) {
                JsonArray items;
                for (const auto& [id, item] : value.As<Dictionary<std::string, T>>()) {
                    JsonValue json = JsonForms::WriteObject(item);
                    json.Edit<JsonObject>().Set("JsonId", id);
                    items.Add(json);
                }
                return JsonValue(items);
            }};
}

// Reads a field of an interface type as an object of the class Concrete. Writing isn't supported.
template<class Concrete> JsonForm InterfaceSerializer() {
    return {[](const JsonValue& json) { return ReadJson(json, TypeOf<Concrete>()); },
            [](const ValueView&) -> JsonValue {
                throw NotSupportedException("WriteJson is not implemented for InterfaceSerializer.");
            }};
}

JsonForm ColorSerializer();
JsonForm SafeDictionarySerializer();          // an object with members of any type
JsonForm StringListToObjectArraySerializer(); // an Array<Value> as ["a", "b"]

// The following forms only affect writing: whole numbers are written without a fraction, as 5 instead of 5.0.
JsonForm StringToDecimalSerializer(); // also writes numeric strings as numbers
JsonForm Vector3Serializer();
JsonForm WholeNumberSerializer();

// Converts colours to and from "#RRGGBBAA".
struct StringToColorConverter {
    static Engine::Color GetColor(const std::string& hexColor); // throws InvalidCastException if invalid
    static std::string GetHexString(const Engine::Color& color);
};

} // namespace Brackwen::Client
