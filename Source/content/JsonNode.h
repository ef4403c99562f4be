#pragma once
// One value of a content object's JSON, with the path that leads to it. Content classes read themselves from nodes:
//
//     json.GetValue("quantity", _quantity);               // returns false and keeps the field if it can't be read
//     json.GetValue("include_if", _includeIf);            // any type that content is made of: see JsonReaders.h
//     for (const JsonNode& jackpot : json.GetArrayAsObjects("jackpots")) …
//     for (const auto& [name, child] : json.GetChild("tabs").ChildNodes()) …
//
// Every value that is read, and every object and array that is entered, counts as used. The code that makes the content
// object then finds the unused ones, such as misspelt keys (JsonReading).
//
// A node points into its document, which must outlive it.
#include "runtime/json/JsonValue.h"
#include "runtime/types/Value.h"

namespace Qz::DeferredSim {

class JsonReading;
class ProtoParsingServices;

class JsonNode {
public:
    JsonNode() noexcept; // a node without a value
    JsonNode(const JsonValue& value, std::string jsonPath, JsonReading* reading = nullptr);

    const JsonValue& Value() const noexcept { return *_value; }
    const std::string& JsonPath() const noexcept { return _jsonPath; }
    std::string_view Name() const noexcept; // what comes after the last dot of the path
    JsonReading* Reading() const noexcept { return _reading; }
    ProtoParsingServices& Services() const; // throws if no content is being made

    bool IsArray() const noexcept { return _value->Is<JsonArray>(); }
    bool IsDictionary() const noexcept { return _value->Is<JsonObject>(); }
    bool IsNullObject() const noexcept { return _value->IsNull(); }
    bool IsNullData() const noexcept { return !IsArray() && !IsDictionary(); }
    bool IsNotEmpty() const { return ChildNodesCount() + ChildNodesArrayCount() > 0; }
    bool IsEmpty() const { return !IsNotEmpty(); }

    // The children of an object. Any other value has none.
    int32_t ChildNodesCount() const;
    std::vector<std::string_view> ChildNames() const;
    std::vector<std::pair<std::string_view, JsonNode>> ChildNodes() const;
    bool ContainsChild(std::string_view key) const; // its value may be null
    bool TryGetChild(std::string_view key, JsonNode& node) const;
    JsonNode GetChild(std::string_view key) const; // a node without a value if there is no such child

    // The elements of an array.
    int32_t ChildNodesArrayCount() const;
    std::vector<JsonNode> ChildNodesArray() const;
    std::vector<JsonNode> GetArrayAsObjects(std::string_view key) const { return GetChild(key).ChildNodesArray(); }
    bool TryGetChild(int32_t index, JsonNode& node) const;
    JsonNode GetChild(int32_t index) const;

    // Tells whether the value could be read. If not, `result` stays as it was; an array becomes empty.
    template<class T> bool GetValue(T& result) const { return Read(StorageOf<T>::cStorage, &result); }
    template<class T> bool GetValue(std::string_view key, T& result) const {
        return Read(key, StorageOf<T>::cStorage, &result);
    }
    template<class T> bool GetValue(int32_t index, T& result) const {
        JsonNode node;
        return TryGetChild(index, node) && node.GetValue(result);
    }
    // The same for a variable whose type is only known at run time.
    bool Read(const Storage& storage, void* at) const;
    bool Read(std::string_view key, const Storage& storage, void* at) const;

    void MarkUsed() const;                              // also marks all that is in it
    std::string ToJson(bool prettyPrint = false) const; // "null" if this isn't an object

private:
    JsonNode ChildAt(std::string_view key, const JsonValue& value) const;
    JsonNode ChildAt(int32_t index, const JsonValue& value) const;

    const JsonValue* _value;
    JsonReading* _reading = nullptr;
    std::string _jsonPath;
};

} // namespace Qz::DeferredSim
