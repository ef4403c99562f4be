#pragma once
// A dictionary with values of any type, for settings that should never cause a failure: if a value is missing or can't
// be converted, the error is logged, and a default value is returned.
//
//     const SafeDictionary settings = SafeDictionary::FromJson(json);
//     settings.GetInt("Count"), settings.GetString(Setting::Title), settings.GetEnum<Suit>("Suit")
//     settings.TryGetStringOrDefault("Subtitle")                  // not logged if missing
//
// Copies share their values.
#include "content/Names.h"
#include "core/helpers/ValueConversion.h"
#include "core/logging/QzLogger.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/json/JsonValue.h"
#include "runtime/types/Members.h"

#include <algorithm>
#include <memory>

namespace Brackwen::Client {

class SafeDictionary {
public:
    using Objects = Dictionary<std::string, Value>;
    template<class T> using Conversion = T (*)(const ValueView& value);
    static void Describe(DescriptionOf<SafeDictionary>& type);

    // A key is either a string or an enumerator, which is converted to its name.
    struct Key {
        template<class K> Key(const K& key) : name(TextOf(key)), isEnumerator(std::is_enum_v<K>) {}
        std::string name;
        bool isEnumerator;
    };

    SafeDictionary() : SafeDictionary(std::make_shared<Objects>()) {}
    SafeDictionary(const Key& key, Value value) : SafeDictionary() { objects->Add(key.name, std::move(value)); }
    explicit SafeDictionary(std::shared_ptr<Objects> shared) : objects(std::move(shared)) {}
    template<class E> explicit SafeDictionary(const Dictionary<E, Value>& byEnumerator) : SafeDictionary() {
        for (const auto& [key, value] : byEnumerator) (*objects)[TextOf(key)] = value;
    }
    static SafeDictionary FromJson(const JsonObject& json); // arrays and objects remain JsonValues
    JsonObject ToJson() const;

    template<class T, class F> T Get(const Key& key, const F& conversion) const {
        const Value* value = objects->Find(key.name);
        if (!value) {
            QzLogger::LogError("SafeDictionary", "Cannot get {0} because key {1} is unknown. Returning {2}.",
                               TypeOf<T>().Name(), key.name, T());
            return T();
        }
        try {
            return conversion(*value);
        } catch (const Exception& e) {
            QzLogger::LogError("SafeDictionary", "Error converting key {0} to {1}. Returning {2}. Message: {3}",
                               key.name, TypeOf<T>().Name(), T(), e.Message());
            return T();
        }
    }
    template<class T> T Get(const Key& key) const { return Get<T>(key, &ConvertTo<T>); }
    // A value with a string key may be missing. A value with an enumerator key is expected, so its absence is logged.
    template<class T, class F = Conversion<T>>
    T TryGetOrDefault(const Key& key, const F& conversion = &ConvertTo<T>) const {
        return key.isEnumerator || objects->Contains(key.name) ? Get<T>(key, conversion) : T();
    }

    int32_t GetInt(const Key& key) const { return Get<int32_t>(key); }
    bool GetBool(const Key& key) const { return Get<bool>(key); }
    float GetFloat(const Key& key) const { return Get<float>(key); }
    std::string GetString(const Key& key) const { return Get<std::string>(key); }
    std::string TryGetStringOrDefault(const Key& key) const { return TryGetOrDefault<std::string>(key); }
    template<class E> E GetEnum(const Key& key) const {
        return Get<E>(key, [](const Value& value) {
            const std::string text = TextOf(value);
            for (const Enumerator& each : TypeOf<E>().Enumerators())
                if (each.name == text || std::to_string(each.value) == text) return static_cast<E>(each.value);
            throw FormatException(text + " isn't an enumerator.");
        });
    }

    const Objects& GetKeyValues() const noexcept { return *objects; }
    template<class T = std::string, class F = Conversion<T>>
    std::vector<std::pair<std::string, T>> GetKeyValuesAs(const F& conversion = &ConvertTo<T>) const {
        std::vector<std::pair<std::string, T>> pairs;
        for (const auto& [key, value] : *objects) pairs.emplace_back(key, Get<T>(key, conversion));
        return pairs;
    }

private:
    std::shared_ptr<Objects> objects;
};

} // namespace Brackwen::Client
