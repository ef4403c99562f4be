#pragma once
// Helpers that read dictionaries from content.
#include "content/JsonNode.h"
#include "content/ProtoParsingServices.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

// Reads a dictionary from an array of pairs: [{"powerup_proto": "power_ups.bomb", "loot_table": {…}}]. Throws if a key
// occurs twice.
template<class K, class V>
void ReadPairs(const JsonNode& pairs, std::string_view keyName, std::string_view valueName, Dictionary<K, V>& result) {
    for (const JsonNode& pair : pairs.ChildNodesArray()) {
        K key{};
        V value{};
        pair.GetValue(keyName, key);
        pair.GetValue(valueName, value);
        result.Add(std::move(key), std::move(value));
    }
}

// Reads a dictionary from an object. If a value can't be read, its entry is default-constructed.
template<class V> void ReadAllEntries(const JsonNode& object, Dictionary<std::string, V>& result) {
    for (const auto& [name, child] : object.ChildNodes()) {
        V value{};
        if (!child.GetValue(value)) child.MarkUsed();
        result.Add(std::string(name), std::move(value));
    }
}

// Reads a dictionary from an object. If a value can't be read, records an error and skips the entry.
template<class V> void ReadValidValues(const JsonNode& object, Dictionary<std::string, V>& result) {
    for (const auto& [name, child] : object.ChildNodes()) {
        if (V value{}; child.GetValue(value)) {
            result.Add(std::string(name), std::move(value));
        } else {
            child.MarkUsed();
            child.Services().RecordError(Format("{0}.{1} does not have a valid value", object.JsonPath(), name));
        }
    }
}

} // namespace Brackwen::Sim::Proto
